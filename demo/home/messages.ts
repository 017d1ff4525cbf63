import { randomUUID } from 'node:crypto';
import { generalStatic } from '../../src/config/generalStatic.ts';
import type { Message } from '../../src/records/records.ts';
import { messages } from '../data/messages.ts';
import { idOf } from './chance.ts';
import type { Home } from './home.ts';
import { day, hour } from './timeSpans.ts';

const { PRODUCT_TYPE, messageClasses } = generalStatic;

interface NewMessage extends Partial<Message> {
  type: string;
  /** Name or id of the device concerned. */
  device?: string;
  /** Without any it is for everybody. */
  accounts?: string[];
}

/** Something has happened just now, and all that listen hear of it. */
export function addMessage(home: Home, { device, accounts, ...given }: NewMessage): Message {
  const message: Message = {
    id: randomUUID().replaceAll('-', ''),
    namespace: PRODUCT_TYPE.CORE,
    class: messageClasses.MESSAGE,
    read: false,
    timestamp: new Date().toISOString(),
    ...(device && { devices: [`/device/${home.deviceNamed(device).id}`] }),
    ...given,
  };
  home.addMessage(message, accounts);
  return message;
}

/** The unit itself tells something new. */
export const addUnitMessage = (home: Home, type: string, properties: Record<string, unknown>) =>
  addMessage(home, { type, properties });

const intervals: Record<string, number> = {
  Hour: hour,
  Day: day,
  Week: 7 * day,
  Month: 30 * day,
};

/** When each notice was sent. */
const sent = new WeakMap<Home, Map<string, number[]>>();

interface Notice {
  notificationBody?: unknown;
  /** Without any it is for everybody. */
  recipientAccountNames?: string[];
  sendLimitCount?: number;
  sendLimitInterval?: string;
}

/** A rule has something to say, but not more often than it was told to. */
export function sendNotice(home: Home, notice: Notice): void {
  const { notificationBody = '', recipientAccountNames = [], sendLimitCount, sendLimitInterval } = notice;
  const key = JSON.stringify([notificationBody, recipientAccountNames]);
  const times = sent.get(home) ?? new Map<string, number[]>();
  sent.set(home, times);
  const since = Date.now() - (intervals[String(sendLimitInterval)] ?? day);
  const recent = (times.get(key) ?? []).filter((time) => time > since);
  if (recent.length >= Number(sendLimitCount ?? Infinity)) return;
  times.set(key, [...recent, Date.now()]);
  const properties = { text: String(notificationBody) };
  const namespace = 'NotificationSender.ORX';
  addMessage(home, { type: 'RuleNotice', namespace, properties, accounts: recipientAccountNames });
}

/** Nothing leaves the demo home: what a rule sends to the outside is noted among the messages. */
export const noteSent = (home: Home, type: string, text: unknown, recipient: unknown) =>
  addMessage(home, {
    type,
    namespace: 'MessageSender.ORX',
    properties: { text: String(text), recipient: String(recipient) },
  });

/** The messages of the last weeks; more than there are begin anew, further back. */
export function addMessages(home: Home, count: number): void {
  const now = Date.now();
  for (let index = 0; index < count; index++) {
    const round = Math.floor(index / messages.length);
    const entry = messages[index % messages.length]!;
    const device = [...home.devices.values()].find(({ config }) => config.name === entry.device);
    if (entry.device && !device) continue;
    // Other units are up to date.
    const { version } = entry.properties ?? {};
    if (entry.type === 'ShcUpdateAvailable' && version !== home.unit.states.updateAvailable) continue;
    const message: Message = {
      id: idOf(`message ${index}`),
      type: entry.type,
      namespace: entry.namespace ?? PRODUCT_TYPE.CORE,
      class: entry.class ?? messageClasses.MESSAGE,
      read: !entry.unread || round > 0,
      timestamp: new Date(now - (entry.hoursAgo + round * 22 * 24) * hour).toISOString(),
      properties: { ...entry.properties },
      ...(device && { devices: [`/device/${device.id}`] }),
    };
    home.messages.set(message.id, message);
  }
}
