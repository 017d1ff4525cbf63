import type { TextTag } from './laterTexts.ts';

interface MenuEntry {
  /** Those that are about the same stand together. */
  group: 'home' | 'unit' | 'app';
  title: TextTag;
  link: string;
  /** Symbol of the sprite. */
  icon: string;
}

const entry = (group: MenuEntry['group'], title: TextTag, link: string, icon: string): MenuEntry => ({
  group,
  title,
  link,
  icon,
});

const home = entry('home', 'SettingsMenuHomeTag', '/homeSetup', 'GR_Icons_System_home');
const rooms = entry('home', 'SettingsMenuRoomsTag', '/myLocationsSettings', 'GR_Icons_Device_door');
const users = entry('home', 'SettingsMenuUsersTag', '/users', 'GR_Icons_System_users');

const unit = entry('unit', 'SettingsMenuUnitTag', '/shcDetails', 'GR_Icons_Device_unit');
const network = entry('unit', 'SettingsMenuNetworkTag', '/manageNetworkSettings', 'GR_Icons_System_wifi');
const update = entry('unit', 'SettingsMenuUpdateTag', '/softwareUpdate', 'GR_Icons_System_refresh');
const drivers = entry('unit', 'SettingsMenuDriversTag', '/driversOverview', 'GR_Icons_System_addin');
const registration = entry(
  'unit',
  'SettingsMenuRegistrationTag',
  '/registerShc',
  'GR_Icons_System_add_device',
);
const reset = entry('unit', 'SettingsMenuResetTag', '/factoryReset', 'GR_Icons_System_delete');

const privacy = entry('app', 'SettingsMenuPrivacyTag', '/activityLogSettings', 'GR_Icons_Device_shield');
const general = entry('app', 'SettingsMenuGeneralTag', '/generalSettings', 'GR_Icons_System_language');
const legal = entry('app', 'SettingsLegalTag', '/legal', 'GR_Icons_System_document');

/** What the settings offer, and to whom. */
export const settingsVocabulary = {
  /** Without the unit, only pages that do without it stay. Guests who may configure see the list `user`. */
  settingsMenu: {
    full: [home, rooms, users, unit, network, update, drivers, reset, privacy, general, legal],
    restricted: [users, network, reset, general, legal],
    user: [rooms, users, unit, drivers, privacy, general, legal],
    friends: [users, general, legal],
    restrictedFriends: [users, registration, general, legal],
  } as Record<'full' | 'restricted' | 'user' | 'friends' | 'restrictedFriends', MenuEntry[]>,

  /** The owner's choices for a guest: tags of name and explanation. The second includes the first. */
  accessRights: [
    { name: 'AccessControlTag', description: 'AccessControlDescription' },
    { name: 'AccessConfigureTag', description: 'AccessConfigureDescription' },
  ] as const,
  /** Permissions that the back end keeps for them. "DeviceFull" and one more let a guest configure. */
  controlAndExecuteRights: ['DeviceControl'],
  configureRights: ['DeviceFull', 'InteractionFull'],
  /** The owner counts. */
  MAX_USER_COUNT: 10,

  /** Tags of the spans of detailed logging. The span is read from the tag: number, then hours, days or weeks. */
  timeList: [
    'Logging1HourTag',
    'Logging6HoursTag',
    'Logging1DayTag',
    'Logging3DaysTag',
    'Logging1WeekTag',
  ] as const,

  /** Megabytes, under "SHC_" + kind of unit + "_HARDWARE_SPECS". */
  SHC_CLASSIC_HARDWARE_SPECS: { RAM: 64, DISK: 128 },
  SHC_QUOREL_HARDWARE_SPECS: { RAM: 512, DISK: 4096 },
  SHC_VIRTUAL_HARDWARE_SPECS: { RAM: 512, DISK: 4096 },

  /** A quarter of the full signal each. Less than the lowest counts as poor, too. */
  WifiSignalStrength: { Poor: 1, Low: 2, Good: 3, Excellent: 4 },
};
