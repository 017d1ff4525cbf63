import { onDeInitialize } from '../data/deInitialisation.ts';
import { pascalCase } from 'es-toolkit';
import { getDeviceName } from '../data/domain/deviceHelpers.ts';
import { getLocationNameForDevice } from '../data/domain/deviceLocationHelpers.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { getScenarioById } from '../data/domain/scenarioLookups.ts';
import { languageService } from '../text/languageService.ts';
import { getLinkReplacements, replace } from '../text/linkPlaceholders.ts';
import { metadataLocalise } from '../text/localisationHelpers.ts';
import { staticConfig } from '../config/staticConfig.ts';
import { escapeMarkup } from '../text/escapeMarkup.ts';
import { getTimeLabel } from './messageHelpers.ts';
import type { MessageRecord } from '../records/messageRecord.ts';

const built = new Map<string, string>();
/** They name devices and rooms of the signed-in user. */
onDeInitialize(() => built.clear());

function valuesOf({ devices, localisation, message }: MessageRecord): Record<string, unknown> {
  const formats = staticConfig.generalStatic.languageFormatForMessages[languageService.getCurrentLanguage()]!;
  const values: Record<string, unknown> = {
    MessageDate: getTimeLabel(message.timestamp, formats.date),
    MessageHour: getTimeLabel(message.timestamp, formats.hour),
  };
  const device = entityCache.devices.get(devices[0] ?? '');
  if (device) {
    Object.assign(values, {
      DeviceName: getDeviceName(device.id),
      LocationName: getLocationNameForDevice(device.id),
      SerialNumber: device.serialNumber,
      DeviceType: device.type,
      DeviceInfoUri: `#/deviceInfo/${device.id}`,
    });
  }
  const { properties = {} } = message;
  values.ScenarioName = getScenarioById(properties.interactionId)?.name;
  for (const [key, value] of Object.entries(properties)) {
    if (value) values[pascalCase(key)] = metadataLocalise(localisation, String(value), true);
  }
  return values;
}

/**
 * A field of the message's template ("Title", "Body") with its placeholders filled. Devices and users supply the
 * values, so they are escaped: the texts are shown as markup.
 */
export function getMessageText(record: MessageRecord, key: string): string {
  const tag = record.metaData?.[key] as string | undefined;
  if (!tag) return '';
  const id = `${record.message.id}!${key}!${languageService.getCurrentLanguage()}`;
  const known = built.get(id);
  if (known !== undefined) return known;
  const values = Object.entries(valuesOf(record)).map(([name, value]) => [name, escapeMarkup(value ?? '')]);
  const text = replace(metadataLocalise(record.localisation, tag), {
    ...getLinkReplacements(),
    ...Object.fromEntries(values),
  });
  built.set(id, text);
  return text;
}
