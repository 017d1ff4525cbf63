import { generalStatic } from '../../src/config/generalStatic.ts';

const { messageClasses } = generalStatic;

export interface MessageEntry {
  type: string;
  hoursAgo: number;
  /** Name of the device concerned. */
  device?: string;
  namespace?: string;
  class?: string;
  unread?: boolean;
  properties?: Record<string, string>;
}

const household = 'DemoHousehold.ORX';
const notices = 'NotificationSender.ORX';
const days = (count: number) => count * 24;

/** Three weeks of messages, newest first. */
export const messages: MessageEntry[] = [
  {
    type: 'DeviceLowBattery',
    device: "Mia's window",
    hoursAgo: 3,
    unread: true,
    class: messageClasses.ALERT,
  },
  {
    type: 'DeviceUnreachable',
    device: 'Office shutter',
    hoursAgo: 19,
    unread: true,
    class: messageClasses.ALERT,
  },
  { type: 'WashingMachineFinished', device: 'Washing machine', namespace: household, hoursAgo: 27 },
  { type: 'ShcUpdateAvailable', hoursAgo: days(2), properties: { version: '1.2-80' } },
  { type: 'RuleNotice', namespace: notices, hoursAgo: days(4), properties: { text: 'NoticeWindowOpen' } },
  { type: 'WashingMachineFinished', device: 'Washing machine', namespace: household, hoursAgo: days(5) },
  { type: 'AppUpdatedOnShc', hoursAgo: days(8), properties: { product: 'DemoWeather.ORX' } },
  { type: 'RuleNotice', namespace: notices, hoursAgo: days(10), properties: { text: 'NoticeMotionAway' } },
  { type: 'DeviceLowBattery', device: 'Bathroom radiator', hoursAgo: days(12), class: messageClasses.ALERT },
  { type: 'WashingMachineFinished', device: 'Washing machine', namespace: household, hoursAgo: days(13) },
  { type: 'AppAddedToShc', hoursAgo: days(16), properties: { product: household } },
  { type: 'ShcUpdateCompleted', hoursAgo: days(20), properties: { version: '1.2-79' } },
];
