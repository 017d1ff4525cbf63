const origin = globalThis.location?.origin ?? 'http://localhost';

/**
 * Servers and web links. The host page's settings replace any of them; these defaults serve an app that stands
 * on the back end's own origin. Server roots end without "/".
 */
export const paths = {
  apiServerIp: origin,
  authServerIp: `${origin}/auth`,
  dataServerIp: origin,
  resourcesServerIp: `${origin}/resources`,
  /** Below it stand the map's tiles and its addresses. */
  mapServerIp: `${origin}/map`,
  redirectURL: `${origin}/oauth/return`,
  appStores: { Android: `${origin}/pages/store-android`, iOS: `${origin}/pages/store-ios`, Other: origin },
  tacUrl: '/tac',
  servicesLink: `${origin}/pages/services?lang={lang}`,
  shopLink: `${origin}/pages/shop`,
  onlineHelp: `${origin}/pages/help/`,
  communityUrl: `${origin}/pages/community`,
  imprintUrl: `${origin}/pages/imprint?lang={lang}`,
  dataPolicyUrl: `${origin}/pages/privacy?lang={lang}`,
  tacDetailsUrl: `${origin}/pages/terms?lang={lang}`,
  releaseNotesPath: `${origin}/pages/release-notes?lang={language}`,
  /** Below the tenant's folder of films. */
  videoPathForLandingPage: 'landing.mp4',
  videoPathForMigrationPage: 'migration.mp4',
};
