import { action, createActionSet } from '../../data/stores/actionSet.ts';

/** What the unit tells about the Wi-Fi networks around it. A slot holds one network, a kind is one of its facts. */
export const wifiListActions = createActionSet({
  addWifiToList: action<[scanId: string, slot: number, kind: string, value: string | number]>(),
  removeWifiNetworks: action<[scanId: string]>(),
});

/** How the unit fares with a network that was typed in. */
export const connectToWifiActions = createActionSet({
  btHasWriteError: action(),
  updateSubscribeStatus: action<[status: number]>(),
  resetStore: action(),
});
