import { isEmptyObject } from 'es-toolkit';
import { staticConfig } from '../config/staticConfig.ts';
import { getDeviceByCapabilityId } from '../data/domain/deviceHelpers.ts';
import { getShc } from '../data/domain/shcDeviceHelpers.ts';
import { isUnread } from '../data/domain/unreadParts.ts';
import { getDeviceTypeFromDeviceUid } from '../data/domain/validationHelpers.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { getAllMessages } from '../data/transport/homeOperations.ts';
import { askOnce } from '../data/transport/requestLayer.ts';
import { log } from '../log/log.ts';
import {
  marksDevices,
  type MessageRecord,
  type MessageTemplate,
  type MessageTemplates,
} from '../records/messageRecord.ts';
import type { DevicePluginEntry, PluginRecord } from '../records/pluginRecord.ts';
import type { Device, Message } from '../records/records.ts';
import { getIdFromLinkPath } from '../text/linkHelpers.ts';
import { offerMessage } from './messageStore.ts';
import { repeatLostMarks } from './readMarks.ts';

const { messageClasses, System } = staticConfig.generalStatic;

type Template = MessageTemplates[string];

/** A fault of its plug-in: nobody would know what its alarm is about. */
const isSpeechless = ({ metadata, localisation }: Template): boolean =>
  isEmptyObject(metadata) || isEmptyObject(localisation);

/** Collects the plug-ins' message templates and files the supported devices by their UID. */
export function createMessageDictionaries(): void {
  const { messagesTemplate, devicePluginByUid, plugins } = entityCache;
  const templates: MessageTemplates = {};
  const byUid: Record<string, DevicePluginEntry> = {};
  for (const plugin of plugins.all()) {
    const { ProductType, Messages = {}, SupportedDevices = [], localization = {} } = plugin;
    const add = (prefix: string, messages: Record<string, MessageTemplate> = {}) => {
      for (const [type, metadata] of Object.entries(messages)) {
        templates[`${prefix}-${type}`] ??= { metadata, localisation: localization };
      }
    };
    if (ProductType) add(ProductType, Messages);
    else if (Object.keys(Messages).length) {
      log.warn('This plugin has message templates, but the product type is missing');
    }
    for (const supportedDevice of SupportedDevices) {
      const type = getDeviceTypeFromDeviceUid(supportedDevice.DeviceUid);
      if (type) add(`${ProductType}-${type}`, supportedDevice.CustomMessages);
      byUid[supportedDevice.DeviceUid] = { plugin, supportedDevice };
    }
  }
  log.debug('Created Dict "devicePluginByUid": ', byUid);
  messagesTemplate.set(templates);
  devicePluginByUid.set(byUid);
}

/** Alerts that can wait for their texts: they never fill the screen. */
const patientAlerts = new Set(['DeviceLowBattery', 'DeviceUnreachable']);

/** Kinds of plug-ins that have messages. */
const tellingTypes = new Set(['device', 'service', 'shc']);

/**
 * Several plug-ins may share a product: that one of them is here doesn't mean that the one with the texts is. That one may
 * have failed as it began, or its messages or its product be unreadable.
 */
function areTemplatesMissing(product?: string): boolean {
  const { pluginMetadata, plugins } = entityCache;
  const here = new Set(plugins.map(({ id }) => id));
  const isFaulty = ({ ProductType, Messages }: PluginRecord) =>
    Messages && (!ProductType || (ProductType === product && isEmptyObject(Messages)));
  return (
    !plugins.first(({ ProductType }) => ProductType === product) ||
    plugins.first(isFaulty) !== undefined ||
    Object.entries(pluginMetadata.get() ?? {}).some(
      ([id, { type }]) => tellingTypes.has(type) && !here.has(id),
    )
  );
}

/** Plug-ins have the texts. One may not have arrived, or none yet; what came from a removed device is no alarm any more. */
function isAlarmWithoutTexts(message: Message, device?: Device, template?: Template): boolean {
  const { class: messageClass, namespace, type } = message;
  if (messageClass !== messageClasses.ALERT || patientAlerts.has(getIdFromLinkPath(type))) return false;
  // Of a home that isn't loaded yet. Its smoke detector would be called a removed device.
  const isAboutDevice = message.devices?.length || message.capabilities?.length;
  if (isAboutDevice && isEmptyObject(entityCache.devices.value())) return true;
  if (template) return isSpeechless(template);
  // The list may be that of an earlier day, and lack a new smoke detector.
  const mayBeHere = device !== undefined || !message.devices?.length || isUnread('devices');
  return mayBeHere && areTemplatesMissing(namespace);
}

export const alarmWithoutTexts = (): Template => ({
  metadata: {
    // An alarm waits for no other question.
    TakeOver: 'Security',
    Icon: System.OverlayError,
    Title: 'UnknownAlarmTitle',
    Body: 'UnknownAlarmBody',
  },
  localisation: staticConfig.coreLocalisation,
});

/** Nothing for a message without template. */
function joinWithTemplate(message: Message): MessageRecord | undefined {
  if (!message.type) return undefined;
  const type = getIdFromLinkPath(message.type);
  const { namespace } = message;
  const devices = (message.devices ?? []).map(getIdFromLinkPath);
  const capabilities = (message.capabilities ?? []).map(getIdFromLinkPath);
  const device = entityCache.devices.get(devices[0] ?? '');
  const unit = namespace === 'core.ORX' ? getShc() : undefined;
  const senders = device ? [device] : [unit, getDeviceByCapabilityId(capabilities[0] ?? '')];

  const templates = entityCache.messagesTemplate.get() ?? {};
  const ofKind = senders.map((sender) => sender && templates[`${namespace}-${sender.type}-${type}`]);
  const known = ofKind.find(Boolean) ?? templates[`${namespace}-${type}`];
  const template = isAlarmWithoutTexts(message, device, known) ? alarmWithoutTexts() : known;
  if (!template) {
    log.warn(`This message type ${type} of ${namespace} do not have metadata `);
    return undefined;
  }

  for (const capability of capabilities) {
    const owner = getDeviceByCapabilityId(capability)?.id ?? '';
    if (!devices.includes(owner)) devices.push(owner);
  }

  return {
    metaData: template.metadata,
    localisation: template.localisation,
    devices,
    capabilities,
    message,
  };
}

/** Joins a message with its template and offers it to the user. */
function toMessageRecord(message: Message): MessageRecord | undefined {
  const record = joinWithTemplate(message);
  if (!record) return undefined;
  if (message.devices) actions.newError(message);
  if (!message.read) offerMessage(message.id);
  if (marksDevices(record)) actions.newIndicator(record);
  return record;
}

function hearOfUpdate({ type, timestamp }: Message): void {
  if (getIdFromLinkPath(type) === 'ShcUpdateCanceled') actions.shcUpdateCanceled(timestamp);
}

/** For a message that is new to the app, be it told by an event or read after a pause. */
export function processMessageAndUpdateStores(message: Message): void {
  hearOfUpdate(message);
  const record = toMessageRecord(message);
  if (record) actions.newMessage(record);
}

/** All messages, and those that the app knew when it asked for them. */
export async function askMessages() {
  const known = getStore('message').state.messages;
  return { known, messages: await getAllMessages() };
}

const byId = (records: readonly MessageRecord[]) =>
  new Map(records.map((record) => [record.message.id, record]));

type Answer = Awaited<ReturnType<typeof askMessages>>;

/** The messages that there are now: what changed since they were asked for is newer than the answer. */
function newest({ known, messages }: Answer): Message[] {
  const [before, now] = [byId(known), byId(getStore('message').state.messages)];
  const isUnchanged = ({ id }: Message) => now.get(id) === before.get(id);
  const changed = [...now.values()].map(({ message }) => message).filter((message) => !isUnchanged(message));
  return [...messages.filter(isUnchanged), ...changed];
}

/** Deletes all but these messages, with their marks on devices. */
function deleteOthers(messages: readonly Message[]): void {
  const told = new Set(messages.map(({ id }) => id));
  for (const { message } of getStore('message').state.messages) {
    if (!told.has(message.id)) actions.deleteMessage(message.id);
  }
}

const isWithoutTexts = (record?: MessageRecord): boolean =>
  record?.localisation === staticConfig.coreLocalisation;

export const hasAlarmWithoutTexts = (): boolean =>
  getStore('message').state.messages.some((record) => isWithoutTexts(record));

/** Does what the missed events would have done. */
export function takeMessages(answer: Answer): void {
  const { state } = getStore('message');
  const now = byId(state.messages);
  const messages = newest(answer);
  deleteOthers(messages);
  for (const message of messages) {
    const { id, read } = message;
    let record = now.get(id);
    // A load that should have brought its texts has failed to read the messages.
    if (isWithoutTexts(record) && !isWithoutTexts(joinWithTemplate(message))) {
      actions.deleteMessage(id);
      record = undefined;
    }
    if (!record) processMessageAndUpdateStores(message);
    else if (record.message.read !== read) {
      if (read) actions.markMessageAsRead(id);
      else actions.markMessageAsUnread(id);
    }
  }
  // A page may still be waiting for them: the load has failed to get them, or the app was put away.
  if (!state.isLoaded) actions.loadMessages(getStore('message').state.messages);
  repeatLostMarks(messages);
}

export async function getMessages(): Promise<void> {
  // A guest who has lost the home while its plug-ins were being installed knows it: a refusal would tell it again.
  if (!Credentials.serialNumber) return;
  const isSameUser = Credentials.untilSignOut();
  try {
    const answer = await askOnce(askMessages);
    if (!isSameUser()) return;
    const messages = newest(answer);
    deleteOthers(messages);
    messages.forEach(hearOfUpdate);
    actions.loadMessages(messages.map(toMessageRecord).filter((record) => record !== undefined));
    repeatLostMarks(messages);
  } catch (error) {
    log.warn('The was an error when getting messages: ', error);
  }
}
