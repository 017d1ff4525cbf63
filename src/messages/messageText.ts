/*
 * Fills the placeholders in a message's title or body. getMessageText picks the template's tag,
 * and build gathers values in layers: general defaults, then the message's time and type, then its
 * first device, then the message's own properties, with later layers overriding earlier ones.
 * Every value is escaped just before it goes into the template. The result depends on the current
 * language and on what the entity cache holds at the time of the call.
 */
import { capitalize, mapValues, pascalCase, pickBy, sentenceCase, upperFirst } from 'es-toolkit';
import type { TextTag } from '../config/laterTexts.ts';
import { staticConfig } from '../config/staticConfig.ts';
import { getDeviceName } from '../data/domain/deviceHelpers.ts';
import { getLocationNameForDevice } from '../data/domain/deviceLocationHelpers.ts';
import { findScenarioRecord, getScenarioNameByRuleId } from '../data/domain/scenarioLookups.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { getPluginByProductType } from '../plugins/pluginLookup.ts';
import type { MessageRecord } from '../records/messageRecord.ts';
import { name } from '../records/readRecords.ts';
import type { Message } from '../records/records.ts';
import type { Wording } from '../records/wording.ts';
import { escapeMarkup } from '../text/escapeMarkup.ts';
import { languageService } from '../text/languageService.ts';
import { getIdFromLinkPath } from '../text/linkHelpers.ts';
import { getLinkReplacements, replace } from '../text/linkPlaceholders.ts';
import { coreLocalise, metadataLocalise } from '../text/localisationHelpers.ts';
import { getTimeLabel } from './messageHelpers.ts';

type Values = Record<string, unknown>;

/** Tags of what placeholders read when neither the message nor its device has a value for them. */
const defaults: Record<string, TextTag> = {
  AppName: 'UnknownAppName',
  AppVersion: 'UnknownAppVersion',
  DeviceGroup: 'UnknownDeviceGroup',
  DeviceName: 'RemovedDeviceName',
  DeviceType: 'UnknownDeviceType',
  HttpRequest: 'UnknownHttpRequest',
  LocationName: 'NoLocationSet',
  MeterId: 'UnknownMeterId',
  ScenarioName: 'DeletedRuleName',
  SerialNumber: 'UnknownSerialNumber',
  SituationCodeBody: 'UnknownSituationCode',
  SituationCodeTitle: 'UnknownSituationCode',
  Url: 'UnknownUrl',
};

/**
 * Drops null and undefined so that they can't overwrite an earlier layer. An empty string stays
 * and does overwrite: an empty request body turns "[{HttpRequestBody}]" into "[]".
 */
const known = (values: Values): Values =>
  Object.fromEntries(Object.entries(values).filter(([, value]) => value != null));

function ownValuesOf({ timestamp, type }: Message): Values {
  // The current language needs an entry in this table, as reading formats.date would throw without
  // one.
  const formats = staticConfig.generalStatic.languageFormatForMessages[languageService.getCurrentLanguage()]!;
  return {
    MessageDate: getTimeLabel(timestamp, formats.date),
    MessageHour: getTimeLabel(timestamp, formats.hour),
    MessageType: sentenceCase(getIdFromLinkPath(type)),
  };
}

function valuesOfDevice(deviceId = ''): Values {
  const device = entityCache.devices.get(deviceId);
  if (!device) return {};
  const { plugin, supportedDevice } = entityCache.devicePluginByDeviceId.get(deviceId) ?? {};
  const group = supportedDevice?.Description;
  return {
    AppName: device.config.applicationName,
    DeviceGroup: group ? metadataLocalise(plugin?.localization, group) : '',
    DeviceName: getDeviceName(deviceId),
    LocationName: getLocationNameForDevice(deviceId),
    SerialNumber: device.serialNumber,
    DeviceType: device.type,
    DeviceInfoUri: `#/deviceInfo/${deviceId}`,
  };
}

/** "LOW_BATTERY" becomes "LowBattery". */
export const changeStringFromSnakeCaseToPascalCase = (text: string | undefined): string =>
  (text ?? '').split('_').map(capitalize).join('');

/** What the user calls the product that has sent the message. */
export function getLocalisedAppName(
  { properties = {}, namespace }: Message,
  key: string,
  templateText: string,
): string | undefined {
  const product = properties.product || properties.productType || properties.appId || properties.appName;
  const isOfUnit = namespace === staticConfig.generalStatic.PRODUCT_TYPE.CORE;
  // The namespace counts only when the product leads to no plug-in, and that of the core is left
  // out.
  const plugin = getPluginByProductType(product) ?? getPluginByProductType(isOfUnit ? undefined : namespace);
  // Without a plug-in the raw product serves as the name. If that is missing as well,
  // valuesOfProperties falls back to the device's applicationName or the default.
  if (!plugin) return product;
  const name = metadataLocalise(plugin.localization, plugin.AppName);
  if (!name || plugin.type !== 'service' || key !== 'Body') return name;
  const inSentence = `${coreLocalise('ServiceAppNamePrefix')} ${name}`;
  // "{AppName} expects rain." gives "The service Weather expects rain.", while "It rains, says
  // {AppName}." keeps the small letter of the prefix.
  return templateText.startsWith('{AppName}') ? upperFirst(inSentence) : inSentence;
}

/** The wording's text; nothing when it has none for the tag. */
function textFor(wording: Wording, tag: string): string | undefined {
  // metadataLocalise hands back the tag itself when it finds no text, which is how a miss is told.
  const text = metadataLocalise(wording, tag, true);
  return text === tag ? undefined : text;
}

/** What can be written in a sentence. A message may name its device itself. */
const readableIn = (properties: Values): Record<string, string> =>
  mapValues(
    pickBy(properties, (value) => ['string', 'number', 'boolean'].includes(typeof value)),
    (value) => name(String(value)) ?? '',
  );

function valuesOfProperties(
  record: MessageRecord,
  key: string,
  templateText: string,
  before: Values,
): Values {
  const { localisation, devices } = record;
  const properties = readableIn(record.message.properties ?? {});
  // The product is looked up with the readable properties, so an object sent as product never gets
  // that far.
  const message = { ...record.message, properties };
  const { ruleId, interactionId, situationCode, requestBody } = properties;
  const values: Values = {
    ScenarioName: (ruleId && getScenarioNameByRuleId(ruleId)) || findScenarioRecord(interactionId)?.name,
    HttpRequestBody: requestBody
      ? `${metadataLocalise(localisation, 'RequestBodyPrefix')} ${requestBody}`
      : '',
  };
  if (situationCode) {
    // For the key Title, "LOW_WATER" becomes "LowWaterTitle". If the wording has no such tag, the
    // value is undefined and the default for SituationCodeTitle stays.
    const tag = `${changeStringFromSnakeCaseToPascalCase(situationCode)}${key}`;
    values[`SituationCode${key}`] = textFor(localisation, tag);
  }
  const completed = {
    ...properties,
    appVersion: properties.appVersion || properties.productVersion || before.AppVersion,
    appName: getLocalisedAppName(message, key, templateText) || before.AppName,
    meterId: properties.meterId || entityCache.devices.get(devices[0] ?? '')?.config.meterId,
  };
  for (const [name, value] of Object.entries(completed)) {
    // A value may itself be a tag of the wording: "Rain" reads "heavy rain", while "9" stays as it
    // is. Names go to Pascal case to match the placeholders, so a property scenarioName would
    // replace the name found above.
    if (value) values[pascalCase(name)] = metadataLocalise(localisation, value, true);
  }
  return values;
}

function build(record: MessageRecord, key: string, tag: string): string {
  const templateText = metadataLocalise(record.localisation, tag);
  const values = {
    ...getLinkReplacements(),
    ...mapValues(defaults, (tag) => coreLocalise(tag)),
    DeviceInfoUri: '#',
    ...known(ownValuesOf(record.message)),
    ...known(valuesOfDevice(record.devices[0])),
  };
  // This is a step of its own because the properties take AppName and AppVersion from the layers
  // beneath when they have none.
  Object.assign(values, known(valuesOfProperties(record, key, templateText, values)));
  // Only the values are escaped; the template keeps its markup. Names from the cache and the
  // defaults pass through here, too.
  const escaped = Object.entries(values).map(([name, value]) => [name, escapeMarkup(value)]);
  return replace(templateText, Object.fromEntries(escaped));
}

/**
 * A field of the message's template ("Title", "Body") with its placeholders filled. Devices and users supply the
 * values, so they are escaped: the texts are shown as markup.
 */
export function getMessageText(record: MessageRecord, key: 'Title' | 'Body'): string {
  // A record without metaData yields the literal text "Undefined"; one whose metaData lacks this
  // field yields an empty text.
  if (!record.metaData) return 'Undefined';
  const tag = record.metaData[key];
  return tag ? build(record, key, tag) : '';
}
