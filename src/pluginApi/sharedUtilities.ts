/*
 * Offers plug-in pages actions, messages, cached settings, navigation and small formatting helpers
 * in one object. Actions are started by name: triggerAction looks the name up in a fixed table,
 * whose entries unpack the data object into the arguments of the real action. Messages come from
 * the 'message' store as deep copies, so a page can change them without touching the store.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { getDeviceConfig } from '../data/domain/deviceHelpers.ts';
import { getPropertyStateByName } from '../data/domain/propertyStates.ts';
import { toShcTime } from '../data/domain/shcTimeHelpers.ts';
import type { TimeInput } from '../data/domain/time.ts';
import { getMomentText } from '../data/domain/timeFormatting.ts';
import { actions, pluginActions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import {
  clearAdditionalSettingsCache,
  getAdditionalSettingsCache,
  removeAdditionalSettingsCache,
  updateAdditionalSettingsCache,
} from '../plugins/additionalSettingsCache.ts';
import { deepCopy } from '../plugins/deepCopy.ts';
import { isSet } from '../plugins/productHelpers.ts';
import type { MessageRecord } from '../records/messageRecord.ts';
import type { Product } from '../records/records.ts';
import { getIdFromLinkPath } from '../text/linkHelpers.ts';
import { requestByPlugin } from '../tiles/pluginOrders.ts';
import { pluginNavigation } from './pluginNavigation.ts';

const { SERVICE_STATUS, unknownValueSign } = staticConfig.generalStatic;

/**
 * A Map finds only the names listed here; a plain object would also answer to inherited ones such
 * as 'constructor'.
 */
const actionsByName = new Map<string, (data: any) => void>(
  Object.entries({
    // The arrows read the action sets when they are called, not when this module loads.
    deviceConfigChangedByPlugin: (data: any) => pluginActions.deviceConfigChangedByPlugin(data),
    showDeviceTooltip: (data: any) => pluginActions.showDeviceTooltip(data),
    requestErrorHandled: (data: any) => pluginActions.requestErrorHandled(data),
    // The third argument is fixed, so a plug-in cannot choose it.
    changePendingState: ({ pendingState, pendingText }: any) =>
      actions.changePendingState(pendingState, pendingText, true),
    markMessageAsUnread: ({ messageId }: any) => actions.markMessageAsUnread(messageId),
    // Ends in the same function as capabilityStateChangeRequested of the shared dependencies.
    capabilityStateChangeRequested: ({ capabilityState, newValue, postStateHandledInPlugin }: any) =>
      requestByPlugin(capabilityState, newValue, postStateHandledInPlugin),
  }),
);

/** What the pages of plug-ins need most. Names and arguments are a contract with them. */
export const sharedUtilities = {
  getPropertyStateByName,

  getAdditionalSettingsCache,
  updateAdditionalSettingsCache,
  removeAdditionalSettingsCache,
  clearAdditionalSettingsCache,

  // An unknown name is ignored without an error. Missing data becomes {}, because the entries that
  // destructure their argument would throw on undefined or null.
  triggerAction: (name: string, data?: unknown): void => actionsByName.get(name)?.(data ?? {}),

  /** A button of a message is told the whole type. */
  getMessages: (messageType: string, deviceId: string): MessageRecord[] =>
    getStore('message')
      .state.messages.filter(
        ({ message: { type }, devices }) =>
          [type, getIdFromLinkPath(type)].includes(messageType) && devices.includes(deviceId),
      )
      .map(deepCopy),

  /** Only a service that says so rests. */
  isServiceActive(product?: Product): string {
    // A missing product or state leaves `active` undefined, which does not count as resting.
    const { active } = product?.state ?? {};
    const isResting = active !== undefined && !isSet(active);
    // Both conditions are needed: a provisioned product without `active` is ACTIVE, while one that
    // is not provisioned is INACTIVE whatever its state says.
    return isSet(product?.provisioned) && !isResting ? SERVICE_STATUS.ACTIVE : SERVICE_STATUS.INACTIVE;
  },

  // Any falsy input gives the sign for an unknown value, so a time of 0 counts as no time.
  getDeviceLastChangedStateFormattedDate: (time?: TimeInput): string =>
    time ? getMomentText(toShcTime(time)) : unknownValueSign,

  ...pluginNavigation,
  getDeviceConfig,
};
