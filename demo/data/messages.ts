/*
 * Builds a constant list of sample messages that are dated by their age in hours, not by a
 * timestamp. Class names and one namespace come from generalStatic; the other names are literals.
 * The array is built once when the module loads and is shared by its importers, so a reader should
 * copy an entry before changing it. The entries stand in rising order of hoursAgo, and a new one
 * has to be put in at its place.
 */
import { generalStatic } from '../../src/config/generalStatic.ts';

export interface MessageEntry {
  type: string;
  /**
   * A larger number is an older message; the list runs from 3 to 480.
   */
  hoursAgo: number;
  /** Name of the device concerned. */
  device?: string;
  namespace?: string;
  class?: string;
  unread?: boolean;
  /**
   * Values are strings even where they hold numbers, such as '21' for days.
   */
  properties?: Record<string, string>;
}

const { HEATINGDEVICEUID, PRODUCT_TYPE, messageClasses } = generalStatic;

const household = 'DemoHousehold.ORX';
/**
 * Keeps the first two dot-separated parts, so 'a.b.c' becomes 'a.b'.
 */
const heating = HEATINGDEVICEUID.split('.').slice(0, 2).join('.');
const notices = 'NotificationSender.ORX';
/**
 * Turns days into the hours that hoursAgo expects: days(2) is 48.
 */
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
  {
    type: 'HeatingFault',
    device: 'Heating system',
    namespace: heating,
    hoursAgo: days(6),
    class: messageClasses.ALERT,
    properties: { situationCode: 'LOW_PRESSURE' },
  },
  { type: 'DepartureNear', namespace: 'DemoHoliday.ORX', hoursAgo: days(7), properties: { days: '21' } },
  { type: 'AppUpdatedOnShc', hoursAgo: days(8), properties: { product: 'DemoWeather.ORX' } },
  { type: 'RuleNotice', namespace: notices, hoursAgo: days(10), properties: { text: 'NoticeMotionAway' } },
  {
    type: 'LeftOn',
    device: 'Coffee machine',
    namespace: PRODUCT_TYPE.WENRA_DEVICES,
    hoursAgo: days(11),
    properties: { hours: '5' },
  },
  { type: 'DeviceLowBattery', device: 'Bathroom radiator', hoursAgo: days(12), class: messageClasses.ALERT },
  { type: 'WashingMachineFinished', device: 'Washing machine', namespace: household, hoursAgo: days(13) },
  { type: 'AppAddedToShc', hoursAgo: days(16), properties: { product: household } },
  { type: 'ShcUpdateCompleted', hoursAgo: days(20), properties: { version: '1.2-79' } },
];
