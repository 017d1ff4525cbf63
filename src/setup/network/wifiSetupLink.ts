import { isMobile } from '../../signIn/environmentChecks.ts';

/** Only a phone can set up the unit's Wi-Fi. */
export const wifiSetupLink = (): string => (isMobile() ? '/preparation' : '/configureWifi');
