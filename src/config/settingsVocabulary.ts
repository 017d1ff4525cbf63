interface MenuEntry {
  /** The tag of its text. */
  title: string;
  link: string;
}

const entries = {
  unit: { title: 'SettingsMenuUnitTag', link: '/shcDetails' },
  network: { title: 'SettingsMenuNetworkTag', link: '/manageNetworkSettings' },
  update: { title: 'SettingsMenuUpdateTag', link: '/softwareUpdate' },
  rooms: { title: 'SettingsMenuRoomsTag', link: '/myLocationsSettings' },
  home: { title: 'SettingsMenuHomeTag', link: '/homeSetup' },
  users: { title: 'SettingsMenuUsersTag', link: '/users' },
  drivers: { title: 'SettingsMenuDriversTag', link: '/driversOverview' },
  privacy: { title: 'SettingsMenuPrivacyTag', link: '/activityLogSettings' },
  general: { title: 'SettingsMenuGeneralTag', link: '/generalSettings' },
  legal: { title: 'SettingsLegalTag', link: '/legal' },
  registration: { title: 'SettingsMenuRegistrationTag', link: '/registerShc' },
  reset: { title: 'SettingsMenuResetTag', link: '/factoryReset' },
} satisfies Record<string, MenuEntry>;

const { unit, network, update, rooms, home, users, drivers, privacy, general, legal, registration, reset } =
  entries;

/** What the settings offer, and to whom. */
export const settingsVocabulary = {
  /** Without the unit, only pages that do without it stay. Guests who may configure see the list `user`. */
  settingsMenu: {
    full: [home, rooms, users, drivers, unit, network, update, privacy, general, legal, reset],
    restricted: [users, network, general, legal, reset],
    user: [rooms, users, drivers, unit, privacy, general, legal],
    friends: [users, general, legal],
    restrictedFriends: [users, general, registration, legal],
  } as Record<'full' | 'restricted' | 'user' | 'friends' | 'restrictedFriends', MenuEntry[]>,

  /** The owner's choices for a guest: tags of name and explanation. The second includes the first. */
  accessRights: [
    { name: 'AccessControlTag', description: 'AccessControlDescription' },
    { name: 'AccessConfigureTag', description: 'AccessConfigureDescription' },
  ],
  /** Permissions that the back end keeps for them. "DeviceFull" and one more let a guest configure. */
  controlAndExecuteRights: ['DeviceControl'],
  configureRights: ['DeviceFull', 'InteractionFull'],
  /** The owner counts. */
  MAX_USER_COUNT: 10,

  /** Tags of the spans of detailed logging. The span is read from the tag: number, then hours, days or weeks. */
  timeList: ['Logging1HourTag', 'Logging6HoursTag', 'Logging1DayTag', 'Logging3DaysTag', 'Logging1WeekTag'],

  /** Megabytes, under "SHC_" + kind of unit + "_HARDWARE_SPECS". */
  SHC_CLASSIC_HARDWARE_SPECS: { RAM: 64, DISK: 128 },
  SHC_QUOREL_HARDWARE_SPECS: { RAM: 512, DISK: 4096 },
  SHC_VIRTUAL_HARDWARE_SPECS: { RAM: 512, DISK: 4096 },

  /** A quarter of the full signal each. Less than the lowest counts as poor, too. */
  WifiSignalStrength: { Poor: 1, Low: 2, Good: 3, Excellent: 4 },
};
