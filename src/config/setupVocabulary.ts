/** First steps with a central unit: its Bluetooth hotspot, its registration and the texts of the outcomes. */
export const setupVocabulary = {
  /**
   * The unit's hotspot. A UUID is prefix + middle + end; middles from 0101 on belong to the networks that the unit
   * sees and to what it tells about them.
   */
  BLUETOOTH: {
    UUID_PREFIX: '0000',
    UUID: '-6f5a-4c1e-9b7d-3a2f8c4d1e60',
    SERVICE: '1000',
    CLIENT_NAME: '1001',
    BLUETOOTH_DISCONNECT: '1002',
    CONNECT: '1003',
    SSID: '1004',
    PASSWORD: '1005',
    SECURITY: '1006',
    CONNECTION_STATUS: '1007',
    RESCAN: '1008',
    /** With a blank and the serial number of 20 digits it makes the 24 characters of the advertised name. */
    SH_HOTSPOT_NAME: 'SHC',
    /** 0 says nothing. */
    SUBSCRIBE_STATUS: { SUCCESS: 1, FAILED: 2 },
    /** Icons of the signal levels 0 to 4. */
    SIGNAL_STRENGTH: [
      'GR_Icons_System_wifi_0',
      'GR_Icons_System_wifi_1',
      'GR_Icons_System_wifi_2',
      'GR_Icons_System_wifi_3',
      'GR_Icons_System_wifi_4',
    ],
  },

  /** Which unit an earlier configuration comes from; part of the tags of the page that offers it. */
  CONFIG_TYPE: { CURRENT_VERSION: 'SameConfig', OLD_VERSION: 'OldConfig' } as const,

  /** Tags of the texts of modals that several screens show. */
  setupModalContents: {
    TCDPModalTitle: 'TCDPModalTitle',
    TCDPModalBody: 'TCDPModalBody',
    TaCErrorTitle: 'TaCErrorTitle',
    TaCErrorBody: 'TaCErrorBody',
    FailedRegistrationTitle: 'FailedRegistrationTitle',
    FailedRegistrationBody: 'FailedRegistrationBody',
    ShcAlreadyRegistered: 'ShcAlreadyRegisteredBody',
    InvalidTenantTitle: 'InvalidTenantTitle',
    InvalidTenantBody: 'InvalidTenantBody',
    RegistrationErrorTitle: 'RegistrationErrorTitle',
    RegistrationErrorBody: 'RegistrationErrorBody',
    SetupCompleteTitle: 'SetupCompleteTitle',
    SetupCompleteBody: 'SetupCompleteBody',
  } as const,
  /** Tags of what to do before a classic unit can be registered, step by step. */
  bodyTextContents: ['InstallationUnpackBody', 'InstallationConnectBody', 'InstallationStartBody'] as const,
};
