/*
 * Looks up the plug-in behind a product and derives what the app shows about a service: its name,
 * description, active state and links. Values come from the plug-in's record, and where the
 * plug-in supplies a function for the description or the state, that function decides, called
 * through a common wrapper. Missing plug-ins, products and texts are ordinary input here and lead
 * to an empty text, undefined or the inactive state.
 */
import type { ComponentType } from 'react';
import type { TextTag } from '../config/laterTexts.ts';
import { staticConfig } from '../config/staticConfig.ts';
import { callPlugin } from '../data/domain/pluginCalls.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { PluginInfo } from '../records/inclusionDeclarations.ts';
import type { PluginRecord } from '../records/pluginRecord.ts';
import type { Product } from '../records/records.ts';
import { replaceLinks } from '../text/linkPlaceholders.ts';
import { coreLocalise, metadataLocalise } from '../text/localisationHelpers.ts';
import { getPluginByProductType } from './pluginLookup.ts';
import { getProduct, isSet } from './productHelpers.ts';
import { getSupportedDeviceOf } from './supportedDeviceHelpers.ts';

const { ACTIVE, ERROR, INACTIVE } = staticConfig.generalStatic.SERVICE_STATUS;

/**
 * The kind is fixed when the lookup is built, the product comes with each call. The product type
 * is compared exactly, including its case.
 */
const ofKind = (kind: string) => (product: Product | undefined) =>
  product?.type
    ? entityCache.plugins.first(({ type, ProductType }) => type === kind && ProductType === product.type)
    : undefined;
export const getServicePluginByProduct = ofKind('service');
export const getDevicePluginByProduct = ofKind('device');

/**
 * A device plug-in found through the product goes first; the lookup by product type is the
 * fallback, also when the product is not known.
 */
export const getDriverPlugin = (productType: string): PluginRecord | undefined =>
  getDevicePluginByProduct(getProduct(productType)) ?? getPluginByProductType(productType);

export const getServicePluginById = (wanted: string): PluginRecord | undefined =>
  entityCache.plugins.first(({ id, type }) => id === wanted && type === 'service');

/** "" without a text. */
export const getPluginText = (plugin: PluginRecord | undefined, tag: string | undefined): string =>
  (tag && plugin?.localization && metadataLocalise(plugin.localization, tag)) || '';

export const getServiceName = (plugin: PluginRecord | undefined): string =>
  getPluginText(plugin, plugin?.AppName);

export function getServiceDescription(plugin: PluginRecord | undefined): string {
  const info = plugin?.Info;
  // A function of the plug-in replaces the static description completely: if it returns nothing
  // the result is "", not the text of the Description tag.
  return typeof info?.GetServiceDescription === 'function'
    ? (callPlugin(() => info.GetServiceDescription?.(getProduct(plugin?.ProductType))) ?? '')
    : getPluginText(plugin, plugin?.Description);
}

/** A plug-in may answer with a state or just say yes or no, or leave it to the app. */
function activeStateOf(
  plugin: PluginRecord | undefined,
  product: Product | undefined,
  isActive: boolean,
): string {
  const info = plugin?.Info;
  // The given default counts only if the plug-in has no function of its own.
  const answer: unknown =
    typeof info?.JsIsActiveFunction === 'function'
      ? callPlugin(() => info.JsIsActiveFunction?.(product))
      : isActive;
  // One of the three known states is passed on as it is. Any other answer is read as yes or no:
  // true gives the active state, false or undefined the inactive one, and an unknown text that is
  // not empty counts as yes.
  return [ACTIVE, ERROR, INACTIVE].find((state) => state === answer) ?? (answer ? ACTIVE : INACTIVE);
}

/**
 * The overloads spare callers with a definite product the check for undefined.
 */
export function getServiceActiveState(product: Product): string;
export function getServiceActiveState(product: Product | undefined): string | undefined;
export function getServiceActiveState(product: Product | undefined): string | undefined {
  if (!product) return undefined;
  // The driver of a service that brings devices knows nothing of the service.
  const plugin = getServicePluginByProduct(product) ?? getPluginByProductType(product.type);
  // Whether the product is provisioned is only the default; a function in the plug-in overrules
  // it.
  return activeStateOf(plugin, product, isSet(product.provisioned));
}

/** Of a service that lives in the app alone. */
export const getAppServiceActiveState = (plugin: PluginRecord | undefined): string =>
  activeStateOf(plugin, getProduct(plugin?.ProductType), true);

export const getCustomSettingsServiceContent = (
  plugin: PluginRecord | undefined,
): ComponentType<any> | undefined => plugin?.Info?.SettingsCustomUiJsPage;

export interface InfoLink {
  url: string;
  /** The text, and the tag that it belongs to. */
  tag: string;
  linkTag: string;
}

/** When a device of the plug-in has information of its own, only that counts. */
export function getInfoLink(
  plugin: PluginRecord | undefined,
  pickUrl: (info: PluginInfo) => string | undefined,
  tag: TextTag,
): InfoLink | undefined {
  const info = plugin && (getSupportedDeviceOf(plugin)?.PluginInfo ?? plugin.Info);
  // No address means no link at all. If the device's own information lacks the address, the
  // plug-in's is not tried instead.
  const url = info && pickUrl(info);
  return url ? { url: replaceLinks(url), tag: coreLocalise(tag), linkTag: tag } : undefined;
}

const getSpecificationLink = (plugin: PluginRecord | undefined) =>
  getInfoLink(plugin, ({ SpecificationOfServicesUrl }) => SpecificationOfServicesUrl, 'ServiceSpecTag');

export const getServiceVersionLink = (plugin: PluginRecord | undefined) =>
  getInfoLink(plugin, ({ ReleaseNotesUrl }) => ReleaseNotesUrl, 'ServicesReleaseNotesTag');

/**
 * By default only the specification is listed. It comes before the release notes, and links
 * without an address are dropped, so the list can be empty.
 */
export const getProductDetailsInfoLinks = (
  plugin: PluginRecord | undefined,
  hideSpecification = false,
  withReleaseNotes = false,
): InfoLink[] =>
  [
    hideSpecification ? undefined : getSpecificationLink(plugin),
    withReleaseNotes ? getServiceVersionLink(plugin) : undefined,
  ].filter((link) => link !== undefined);
