import { randomUUID } from 'node:crypto';
import { generalStatic } from '../../src/config/generalStatic.ts';
import type { Message } from '../../src/records/records.ts';
import { messages } from '../data/messages.ts';
import { idOf } from './chance.ts';
import type { Home } from './home.ts';

const { PRODUCT_TYPE, messageClasses } = generalStatic;

function add(home: Home, type: string, namespace: string, properties: Record<string, unknown>): void {
  home.addMessage({
    id: randomUUID().replaceAll('-', ''),
    type,
    namespace,
    class: messageClasses.MESSAGE,
    read: false,
    timestamp: new Date().toISOString(),
    properties,
  });
}

/** The unit itself tells something new. */
export const addUnitMessage = (home: Home, type: string, properties: Record<string, unknown>): void =>
  add(home, type, PRODUCT_TYPE.CORE, properties);

/** A rule has something to say. */
export const sendNotice = (home: Home, text: string): void =>
  add(home, 'RuleNotice', 'NotificationSender.ORX', { text });

/** The messages of the last weeks; more than there are begin anew, further back. */
export function addMessages(home: Home, count: number): void {
  const now = Date.now();
  for (let index = 0; index < count; index++) {
    const round = Math.floor(index / messages.length);
    const entry = messages[index % messages.length];
    const device = [...home.devices.values()].find(({ config }) => config.name === entry.device);
    if (entry.device && !device) continue;
    const message: Message = {
      id: idOf(`message ${index}`),
      type: entry.type,
      namespace: entry.namespace ?? PRODUCT_TYPE.CORE,
      class: entry.class ?? messageClasses.MESSAGE,
      read: !entry.unread || round > 0,
      timestamp: new Date(now - (entry.hoursAgo + round * 22 * 24) * 3_600_000).toISOString(),
      properties: { ...entry.properties },
      ...(device && { devices: [`/device/${device.id}`] }),
    };
    home.messages.set(message.id, message);
  }
}
