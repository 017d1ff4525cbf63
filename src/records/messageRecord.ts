import type { Message } from './records.ts';
import type { Wording } from './wording.ts';

export interface MessageButton {
  /** A tag of the template's wording. */
  Name: string;
  Url?: string;
  StateName?: string;
  StateValue?: unknown;
  OnAction?: (message: Record<string, unknown>, fromMessageCentre?: boolean) => void;
  DoNotMarkMessageAsRead?: boolean;
  ShowActionInMessageCentre?: boolean;
}

/** What a plug-in says about one type of message. */
export interface MessageTemplate {
  Title?: string;
  Body?: string;
  Icon?: string;
  /** Shown as a full-screen takeover; "Security" gives it the style of an emergency. */
  TakeOver?: string | boolean;
  ForceIndicator?: boolean;
  Actions?: MessageButton[];
  [key: string]: any;
}

/** Keyed by product and message type, or by product, device type and message type, joined with "-". */
export type MessageTemplates = Record<string, { metadata: MessageTemplate; localisation: Wording }>;

/** A back-end message joined with its template: what stores and screens hold. */
export interface MessageRecord {
  metaData: MessageTemplate;
  localisation: Wording;
  devices: string[];
  capabilities: string[];
  message: Message;
}

/** Whether the message marks its devices' tiles. */
export const marksDevices = ({ metaData }: MessageRecord): boolean =>
  Boolean((!metaData.TakeOver && metaData.Icon) || metaData.ForceIndicator);
