import { icons } from './icons.ts';

/** The build's own constants. What differs per installation or must not stand in the code comes from settings. */
export const constants = {
  /** The text before the first "-" is the core version that plug-ins are chosen by. */
  version: '1.0.0-1',
  debugModeEnabled: false,
  /** Sign-in with user name and password instead of the authorisation code. */
  local: false,
  /** Sign-in and account pages stand without "/AUTH" and "/account/1.1". */
  azure: false,
  appInsightsEnabled: false,
  appInsightsKey: '',
  clientId: '',
  encodedClient: '',
  senderId: '',
  /** Of the map service, where that asks for one. */
  mapKey: '',
  /** Whom the map belongs to, as markup: most map services want that to stand in its corner. */
  mapNotice: '',
  tenant: '',
  /** Ed25519 public key (base64) that plug-in bundles must be signed for. Without it no plug-in runs. */
  pluginPublicKey: '',
  country: 'de',
  homeIcon: 'images/logo.svg',
  /** The home screen's path, for plug-ins. */
  home: '/home',
  icons,
};
