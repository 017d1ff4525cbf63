import { staticConfig } from '../config/staticConfig.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { pathOf } from '../history/pathOf.ts';

const { INCLUSION_STAGE_PREDETECT, INCLUSION_STAGE_TIMED_OUT } = staticConfig.generalStatic;

type Screen = 'addDevice' | 'deviceIntro' | 'driverInstallation' | 'driverInstallationResetSHC';

/** The path of a step that belongs to one plug-in, and perhaps to one of its devices. */
export const stepPath = (screen: Screen, pluginId: string, deviceUid?: string): string =>
  pathOf(screen, pluginId, ...(deviceUid ? [deviceUid] : []));

/** Stands in a path for the name of a page that is found by its number. */
export const noPageName = '-1';

export const stagePath = (
  pluginId: string,
  stage: string,
  page: number | string,
  deviceUid?: string,
  jsPageName = noPageName,
): string =>
  pathOf('customPages', pluginId, stage, String(page), ...(deviceUid ? [jsPageName, deviceUid] : []));

export const timeOutPath = (pluginId: string, deviceUid?: string): string =>
  stagePath(pluginId, INCLUSION_STAGE_PREDETECT, INCLUSION_STAGE_TIMED_OUT, deviceUid);

/** Where the app's own pages come back to, when a plug-in has put them among its own. */
export interface StageParams {
  pluginId?: string;
  stage?: string;
  page?: string;
}

/** Nothing when the page stands on the app's own way. */
export const nextInStage = ({ pluginId, stage, page }: StageParams, deviceUid?: string): string | undefined =>
  pluginId && stage && page ? stagePath(pluginId, stage, Number.parseInt(page) + 1, deviceUid) : undefined;

/** Back to the introduction; a device without one was never there. */
export function goBackToIntro(pluginId: string, deviceUid?: string): void {
  const intro = stepPath('deviceIntro', pluginId, deviceUid).slice(1);
  const visited = NavigationHistoryCache.getFilteredBackUrl([intro], [], '');
  if (visited) NavigationHistoryCache.goBackTo(visited);
  else NavigationHistoryCache.goBack();
}
