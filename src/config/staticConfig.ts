import { constants } from './constants.ts';
import { coreLocalisation } from './coreLocalisation.ts';
import { countryCodes } from './countryCodes.ts';
import { endpoints } from './endpoints.ts';
import { errorCodes } from './errorCodes.ts';
import { generalStatic } from './generalStatic.ts';
import { icons } from './icons.ts';
import { locationTypes } from './locationTypes.ts';
import { navigationConfig } from './navigationConfig.ts';
import { paths } from './paths.ts';
import { timeZones } from './timeZones.ts';

export interface AppSettings {
  paths?: Partial<typeof paths>;
  constants?: Partial<typeof constants>;
}

declare global {
  /** Set by the host page's "/settings.js": what differs per installation. */
  // oxlint-disable-next-line no-var
  var appSettings: AppSettings | undefined;
}

Object.assign(paths, globalThis.appSettings?.paths);
Object.assign(constants, globalThis.appSettings?.constants);

/** The one record of static configuration. Nothing writes to it at run time; tests may. */
export const staticConfig = {
  generalStatic,
  endpoints,
  errorCodes,
  paths,
  constants,
  coreLocalisation,
  countryCodes,
  locationTypes,
  icons,
  navigationConfig,
  timeZones,
};
