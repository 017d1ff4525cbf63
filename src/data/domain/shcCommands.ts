import { isEqual } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import type { Device, Message } from '../../records/records.ts';
import { systemActions } from '../stores/actionSets.ts';
import {
  fetchDevice,
  getDeviceState,
  postReadAction,
  postWriteAction,
  putDevice,
  putMessage,
} from '../transport/homeOperations.ts';
import { cachedShc, createShcAction } from './actionRecords.ts';
import { askBriefly } from './askAgain.ts';
import { assure } from './assure.ts';
import { isShcQuorelOrVirtual } from './currentShc.ts';
import { getShc } from './shcDeviceHelpers.ts';

export { getLocalShcStatus } from '../transport/accountOperations.ts';
export { deleteAllMessages, deleteMessage } from '../transport/homeOperations.ts';

const { LONG_TIMEOUT, MEDIUM_TIMEOUT } = staticConfig.generalStatic;

/** Asynchronous, so that a missing central unit fails the promise and not the caller. */
const write = async (type: string, timeout: number, values?: Record<string, unknown>) =>
  postWriteAction(JSON.stringify(createShcAction(type, values)), timeout);

export const updateMessageReadStatus = (message: Pick<Message, 'id'>, read: boolean) =>
  putMessage(JSON.stringify({ read }), message.id);
export const markAllMessagesAsRead = () => write('MarkAllMessagesAsRead', LONG_TIMEOUT);

/** `properties` of the answer names each log and, for an active one, when it ends. */
export const getLoggingConfig = async () =>
  postReadAction(JSON.stringify(createShcAction('GetLoggingConfig')), LONG_TIMEOUT);
/** Completes once the unit logs in detail for that long. */
export async function setLoggingConfig(minutes: number): Promise<void> {
  const values = { reason: 'Test', expiresAfterMinutes: minutes };
  const action = JSON.stringify(createShcAction('SetLoggingConfig', values));
  await assure({
    send: () => postWriteAction(action, LONG_TIMEOUT),
    read: getLoggingConfig,
    isIn: (config) => {
      const left = Math.max(0, ...Object.values(config?.properties ?? {}).map(Number));
      // It runs down while the answer is waited for.
      return left <= minutes && left > minutes - 5;
    },
  });
}
export const uploadLogs = () => write('UploadLog', MEDIUM_TIMEOUT);
export const uploadSystemInfos = () => write('UploadSysInfo', MEDIUM_TIMEOUT);

export const updateShcSoftware = () =>
  write('TriggerSoftwareUpdate', MEDIUM_TIMEOUT, { shcUpdateAction: 'Update' });
/** Completes once the update of the device has begun. */
export async function updateDeviceFirmware(deviceId: string): Promise<void> {
  const action = JSON.stringify(createShcAction('UpdateDevice', { device: `/device/${deviceId}` }));
  await assure({
    send: () => postWriteAction(action, MEDIUM_TIMEOUT),
    read: () => getDeviceState(deviceId),
    isIn: (now) => now && now.updateState?.value !== 'UpdateAvailable',
  });
}

/** An older unit is sent all its settings, with what others have changed. */
async function withAllSettings(shc: Device, values: Device['config']): Promise<Device> {
  const stored = (await askBriefly(fetchDevice(shc.id))) ?? shc;
  return { ...stored, config: { ...stored.config, ...values } };
}

/** Changes settings of the central unit. */
export async function saveConfig(values?: Device['config']): Promise<void> {
  if (!values) return;
  const shc = cachedShc();
  await assure({
    send: async () =>
      isShcQuorelOrVirtual()
        ? putDevice({ ...shc, config: values }, { part: Object.keys(values).join() })
        : putDevice(await withAllSettings(shc, values)),
    read: () => fetchDevice(shc.id, true),
    isIn: (now) => Object.keys(values).every((name) => isEqual(now?.config[name], values[name])),
  });
  // Its event may have brought a newer record before the answer.
  const cached = getShc() ?? shc;
  systemActions.addOrUpdateDevice({ ...cached, config: { ...cached.config, ...values } });
}
