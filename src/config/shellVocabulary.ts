/** What the frame around the screens reads: pictures, lists of paths and kinds of unit. */
export const shellVocabulary = {
  SHC_CONFIG: { NEW: 'New', MIGRATED: 'Migrated' },

  /** First path segments that let the banner for new messages show. */
  EnableInAppNotification: [
    'home',
    'devices',
    'device',
    'scenarios',
    'servicesOverview',
    'smartCodeServices',
    'reports',
    'statesOverview',
    'settings',
    'support',
  ],
  /** Fragments of the paths on which a device is being added. Leaving them by the menu asks first. */
  inclusionUrls: [
    'addDevice',
    'deviceInclusionLocation',
    'customPages',
    'deviceIntro',
    'driverInstallation',
    'deviceAssignUse',
  ],
  /** Fragments of the paths that belong to writing a rule. Leaving them by the menu asks first. */
  scenarioUrls: [
    'newScenario',
    'editScenario',
    'scenarioSummaryView',
    'specifyCapability',
    'specifyDevices',
    'specifyAction',
    'specifyBehaviour',
    'addDelay',
    'addFreezeTime',
    'updateAbstractScenario',
    'editAbstractScenario',
    'abstractScenario',
    'heatingRoomSelect',
    'windowReduction',
    'mouldProtection',
    'virtualResident',
    'ecoOverwriteSetup',
    'jsScenarioPluginPage',
  ],

  bannerOverlayImage: 'images/landing-evening.svg',
  landingScreenContent: [
    { textTag: 'LandingEvening', imageUrl: 'images/landing-evening.svg' },
    { textTag: 'LandingRooms', imageUrl: 'images/landing-rooms.svg' },
    { textTag: 'LandingNight', imageUrl: 'images/landing-night.svg' },
  ] as const,
};
