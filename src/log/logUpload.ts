import { phone } from '../phone/phone.ts';

export interface LogEntry {
  /** Local time, "DD/MM/YY HH:mm:ss.SSS". */
  time: string;
  message: unknown;
  extraData: unknown[];
}

const MAX_LINE_LENGTH = 4000;

/** Entries hold live objects: errors, which JSON writes as {}, and whatever refers back to itself. */
function toJson(value: unknown): string {
  const ancestors: unknown[] = [];
  return JSON.stringify(value, function (this: unknown, _key, item: unknown) {
    if (typeof item !== 'object' || item === null) return item;
    while (ancestors.length && ancestors.at(-1) !== this) ancestors.pop();
    if (ancestors.includes(item)) return '[circular]';
    const written =
      item instanceof Error ? { name: item.name, message: item.message, stack: item.stack } : item;
    ancestors.push(written);
    return written;
  });
}

function logLine({ time, message, extraData }: LogEntry): string {
  let details: string;
  try {
    details = toJson(extraData);
  } catch {
    details = '[cannot be written]';
  }
  return `${time} - ${message} - ${details}`.slice(0, MAX_LINE_LENGTH);
}

function describePhone(): string {
  const { serial, bridgeName, bridgeVersion, platform, uuid, version, manufacturer, model } = phone().device;
  return (
    `Device name: ${serial}, ${bridgeName}: ${bridgeVersion}, Platform: ${platform}, UUID: ${uuid}, ` +
    `Version: ${version}, Manufacturer: ${manufacturer}, Model: ${model}`
  );
}

function describeBrowser(): string {
  const { userAgent } = navigator;
  const find = (pattern: RegExp) => pattern.exec(userAgent)?.[0] ?? 'unknown';
  return (
    // Edge calls itself Chrome and Safari too, Android also Linux.
    `Browser name: ${find(/Edg|Firefox|(Chrome|Safari)(?!.*Edg)/)}, ` +
    `Platform: ${find(/Android|iPhone|iPad|Windows|Mac OS X|Linux(?!.*Android)/)}, ` +
    `Architecture: ${find(/x86_64|x64|Win64|aarch64|arm\w*|i[36]86|Intel/i)}`
  );
}

/** The body of a log upload: where the app runs, then a line for each entry. */
export const logUpload = (entries: readonly LogEntry[]): { timestamp: string; content: string } => ({
  timestamp: new Date().toISOString(),
  content: [
    `${globalThis.nativePhone ? describePhone() : describeBrowser()} - `,
    'SENDING LOGS - ',
    ...entries.map(logLine),
  ].join('\n'),
});
