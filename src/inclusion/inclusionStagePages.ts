/*
 * Turns what a plug-in declares about adding a device into something that can be shown: pages for
 * the stages before detection, before inclusion and after it, the page for a search without
 * result, and the filter for that search. `getCustomContentOfInclusionStage` picks the declared
 * list of a stage, and counting, testing and fetching by index go through it, so they agree on
 * length and order. A declared page ends up as a `StagePage` with one member set. No state is kept
 * between calls.
 */
import type { ComponentType } from 'react';
import { staticConfig } from '../config/staticConfig.ts';
import { getPluginJsPage, getSupportedDeviceForPlugin } from '../plugins/supportedDeviceHelpers.ts';
import type { InclusionPageProps } from '../records/componentProps.ts';
import type { DeclaredPage, PreDetection } from '../records/inclusionDeclarations.ts';
import type { PluginRecord } from '../records/pluginRecord.ts';
import { getRootPath } from '../text/linkHelpers.ts';
import { replaceLinks } from '../text/linkPlaceholders.ts';
import { coreLocalise, metadataLocalise } from '../text/localisationHelpers.ts';

const {
  INCLUSION_STAGE_POSTINCLUDE,
  INCLUSION_STAGE_PREDETECT,
  INCLUSION_STAGE_PREINCLUDE,
  PLUGIN_FWPAGE_ADD_LOCATION,
  PLUGIN_FWPAGE_ASSIGN_USE,
  PLUGIN_FWPAGE_NAME_DEVICE,
} = staticConfig.generalStatic;

/** What there is to show: text, the plug-in's own component, or the path of one of the app's pages. */
export interface StagePage {
  HtmlPage?: string;
  JsPage?: ComponentType<InclusionPageProps>;
  LinkPage?: string;
}

type Plugin = PluginRecord | undefined;

function getHtmlPage(plugin: Plugin, tag: string): StagePage | undefined {
  // A plug-in without localisation, or a tag without text, ends in `undefined`, so that callers
  // can fall back to something else.
  const text = plugin?.localization && metadataLocalise(plugin.localization, tag);
  // A text can only have come from an existing plug-in, hence the `!`. Its links are resolved
  // against the root path of that plug-in.
  return text ? { HtmlPage: replaceLinks(text, getRootPath(plugin!)) } : undefined;
}

export function getJSPageByNameForInclusion(
  plugin: Plugin,
  deviceUid: string | undefined,
  name: string,
): StagePage | undefined {
  const JsPage = getPluginJsPage(plugin, name, deviceUid);
  return JsPage && { JsPage };
}

const frameworkPages = new Map([
  [PLUGIN_FWPAGE_ADD_LOCATION, '/deviceInclusionLocation'],
  [PLUGIN_FWPAGE_NAME_DEVICE, '/addDeviceName'],
  [PLUGIN_FWPAGE_ASSIGN_USE, '/deviceAssignUse'],
]);

/**
 * Gives `undefined` for a name that the map doesn't hold; `getCustomPluginPage` then has no page
 * to offer.
 */
export const getFWPagePath = (page: NonNullable<DeclaredPage['FrameworkPage']>): string | undefined =>
  frameworkPages.get(page);

export const getPostIncludeContent = (deviceUid: string | undefined): DeclaredPage[] | undefined =>
  deviceUid ? getSupportedDeviceForPlugin(deviceUid)?.PostInclude?.Content : undefined;

const firstPreDetection = (plugin: Plugin): PreDetection | undefined =>
  plugin?.SupportedDevices?.find(({ PreDetection }) => PreDetection)?.PreDetection;

/**
 * A known device is asked for its own declaration, otherwise the first supported device that has
 * one. The plug-in's own content steps in only when that content is missing: an empty list is kept
 * as it is.
 */
export const getPredetectContent = (plugin: Plugin, deviceUid?: string): DeclaredPage[] | undefined =>
  (deviceUid ? getSupportedDeviceForPlugin(deviceUid)?.PreDetection : firstPreDetection(plugin))?.Content ??
  plugin?.PreDetection?.Content;

export function getCustomContentOfInclusionStage(
  plugin: Plugin,
  deviceUid: string | undefined,
  stage: string,
): DeclaredPage[] {
  // The entries are functions, so that only the lookup for the requested stage runs. An unknown
  // stage finds none and gives an empty list.
  const content = {
    [INCLUSION_STAGE_PREDETECT]: () => getPredetectContent(plugin, deviceUid),
    [INCLUSION_STAGE_PREINCLUDE]: () =>
      deviceUid ? getSupportedDeviceForPlugin(deviceUid)?.PreInclude?.Content : undefined,
    [INCLUSION_STAGE_POSTINCLUDE]: () => getPostIncludeContent(deviceUid),
  }[stage]?.();
  return content ?? [];
}

export const getNumberOfPagesOfInclusionStage = (
  plugin: Plugin,
  deviceUid: string | undefined,
  stage: string,
): number => getCustomContentOfInclusionStage(plugin, deviceUid, stage).length;

export const isFrameworkPagePresentInInclusionStage = (
  plugin: Plugin,
  deviceUid: string | undefined,
  stage: string,
): boolean =>
  getCustomContentOfInclusionStage(plugin, deviceUid, stage).some(({ FrameworkPage }) => FrameworkPage);

export function getCustomPluginPage(
  plugin: Plugin,
  deviceUid: string | undefined,
  stage: string,
  index: number,
): StagePage | undefined {
  const page = getCustomContentOfInclusionStage(plugin, deviceUid, stage)[index];
  // The first member that is set decides, in the order text, component, app page. A tag without
  // text therefore gives `undefined` and doesn't go on to the component. An index past the end,
  // such as 2 in a list of two, gives `undefined` as well.
  if (page?.HtmlTag) return getHtmlPage(plugin, page.HtmlTag);
  if (page?.JsPageName) return getJSPageByNameForInclusion(plugin, deviceUid, page.JsPageName);
  const LinkPage = page?.FrameworkPage && getFWPagePath(page.FrameworkPage);
  return LinkPage ? { LinkPage } : undefined;
}

function getTimeOutPageOf(
  plugin: Plugin,
  deviceUid: string | undefined,
  detection: PreDetection | undefined,
): StagePage | undefined {
  // Unlike in `getCustomPluginPage`, a tag without text does go on to the component here.
  const { TimeOutPredetectHtmlTag: tag, TimeOutJsPageName: name } = detection ?? {};
  return (
    (tag && getHtmlPage(plugin, tag)) ||
    (name && getJSPageByNameForInclusion(plugin, deviceUid, name)) ||
    undefined
  );
}

/** What a search that has found nothing ends with. */
export function getCustomTimeOutPageOfInclusionStage(
  plugin: Plugin,
  deviceUid: string | undefined,
  stage: string,
): StagePage | undefined {
  if (stage !== INCLUSION_STAGE_PREDETECT) return undefined;
  const pageOf = (detection: PreDetection | undefined) => getTimeOutPageOf(plugin, deviceUid, detection);
  // Asked first, then the plug-in's own declaration. Another device's page is borrowed only when
  // no device is known; the app's general text comes last, so this stage does end with a page.
  const ofDevice = deviceUid ? getSupportedDeviceForPlugin(deviceUid)?.PreDetection : undefined;
  return (
    pageOf(ofDevice) ??
    pageOf(plugin?.PreDetection) ??
    (deviceUid ? undefined : pageOf(firstPreDetection(plugin))) ?? { HtmlPage: coreLocalise('noNewDevice') }
  );
}

/** What the central unit is to look for. */
export function getDetectionProductFilter(plugin: Plugin): string | undefined {
  // The first supported device's declaration goes before the plug-in's and is taken whole: a name
  // missing there is not filled in from the plug-in.
  const { DetectionProductName: name, DetectionProductVersion: version } =
    firstPreDetection(plugin) ?? plugin?.PreDetection ?? {};
  // Both parts are needed: `abc` and `2` give `abc/2`, while `abc` alone gives no filter.
  return name && version ? `${name}/${version}` : undefined;
}
