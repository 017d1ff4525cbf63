import type { IconName, Tag } from './names.ts';
import type { Message } from './records.ts';
import type { Wording } from './wording.ts';

/** What a plug-in says about one type of message. Both texts may name what it is about, such as "{DeviceName}". */
export interface MessageTemplate {
  Title?: Tag;
  Body?: Tag;
  /** Also marks the tiles of its devices, unless it takes over. */
  Icon?: IconName;
  /** Marks them in any case. */
  ForceIndicator?: boolean;
  /** Fills the screen; "Security" gives it the style of an emergency. */
  TakeOver?: 'Security' | boolean;
  Actions?: MessageButton[];
}

/** It opens an address, or switches the first device, or calls the plug-in. */
export interface MessageButton {
  Name: Tag;
  Url?: string;
  StateName?: string;
  StateValue?: unknown;
  /**
   * The message has been read once what this orders is carried out: states that it changes, and its promise if it returns one,
   * else the actions that it posts. Where that fails, or takes longer than two minutes, the user is told, and sees the message
   * again.
   */
  OnAction?: (message: MessageFacts, fromMessageCentre?: boolean) => void | Promise<unknown>;
  /** Otherwise the message has been read then. One that orders nothing, such as "Later", puts it away until the next start. */
  DoNotMarkMessageAsRead?: boolean;
  /** False leaves it out on the page of the message. */
  ShowActionInMessageCentre?: boolean;
}

/** By their ids. */
interface MessageFacts {
  devices: string[];
  capabilities: string[];
  type: string;
  timestamp: string;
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
