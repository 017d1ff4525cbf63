import type { IncomingHttpHeaders } from 'node:http';

export interface LogEntry {
  /** "OPEN" for the event stream, "FRAME" for what the app sends there. */
  method: string;
  path: string;
  query: string;
  headers?: IncomingHttpHeaders;
  body?: unknown;
  time: string;
}

const limit = 5000;

/** What the app asked for, kept for tests. */
export class RequestLog {
  entries: LogEntry[] = [];

  add(entry: Omit<LogEntry, 'time'>): void {
    this.entries.push({ ...entry, time: new Date().toISOString() });
    if (this.entries.length > limit) this.entries.shift();
  }
}
