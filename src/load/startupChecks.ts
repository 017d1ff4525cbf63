import { mapValues } from 'es-toolkit';
import { staticConfig } from '../config/staticConfig.ts';
import { changeSlot, configVersionOf, currentSlot } from '../data/domain/accountSlot.ts';
import { compareVersions } from '../data/domain/compareVersions.ts';
import {
  getShcType,
  getShcVersion,
  isShcClassic21,
  isShcClassic30,
  isShcQuorel,
  isShcQuorelOrVirtual,
  isShcVirtual,
  setCurrentShc,
} from '../data/domain/currentShc.ts';
import { isShcOwner } from '../data/domain/users.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions } from '../data/stores/actionSets.ts';
import { getRelationship } from '../data/transport/accountOperations.ts';
import { Credentials } from '../data/transport/credentials.ts';
import type { ControllerStatus } from '../data/transport/homeOperations.ts';
import { log } from '../log/log.ts';
import { getProductTypeFromDeviceDependency } from '../plugins/productHelpers.ts';
import type { PluginMetadata, Product } from '../records/records.ts';
import { isMobile } from '../signIn/environmentChecks.ts';

const { SHC_VERSIONS, PRODUCT_TYPE } = staticConfig.generalStatic;

// What the account saw at its last load

export const checkAppVersionMismatch = (version: string): boolean => entityCache.appVersion.get() !== version;

/** Of all accounts. */
export function clearVersionSlots(): void {
  const none = { config: 0, productHash: '', pluginMetadataHash: '', userDataVersion: 0 };
  entityCache.slots.set(mapValues(entityCache.slots.get() ?? {}, (slot) => ({ ...slot, ...none })));
}

/** Notes what the central unit reports of itself, and tells whether its configuration changed. */
export function checkConfigMismatch(status: ControllerStatus): boolean {
  const { gateway } = status;
  const config = configVersionOf(status);
  const isChanged = currentSlot().config !== config;
  changeSlot({ config, shcFullVersion: gateway.appVersion });
  if (gateway.appVersion) setCurrentShcVersion(gateway.appVersion, gateway.controllerType ?? '');
  return isChanged;
}

/** "1.2.9.0" is kept as "1.2". */
export const setCurrentShcVersion = (fullVersion: string, type: string): void =>
  setCurrentShc(fullVersion.split('.').slice(0, 2).join('.'), type);

type SlotText = 'productHash' | 'pluginMetadataHash' | 'permissionHex';

/** Stores the value, and tells whether it is another one. What was never stored counts as changed. */
function checkSlotText(field: SlotText, value: string | undefined, old = currentSlot()[field]): boolean {
  const current = value || '0';
  changeSlot({ [field]: current });
  return old !== current;
}

export const checkProductHash = (hash?: string): boolean => checkSlotText('productHash', hash);

export const isHexMismatch = (): boolean => checkSlotText('permissionHex', Credentials.permissionHex);

/** Also true when there is nothing stored that the hash could vouch for. */
export function checkPluginMetadataHash(hash?: string): boolean {
  const old = currentSlot().pluginMetadataHash || '0';
  const isChanged = checkSlotText('pluginMetadataHash', hash, old);
  const hasPlugins = entityCache.rawPlugins.length() > 0;
  if (!hasPlugins) log.warn('[#2SEC] No plugins found in cache. Initialization will take longer.');
  const hasMetadata = Object.keys(entityCache.pluginMetadata.get() ?? {}).length > 0;
  return isChanged || !hasMetadata || !hasPlugins;
}

// Which plug-ins to fetch

export function removeObsoletePlugins(metadata: PluginMetadata): void {
  const isObsolete = ({ id }: { id: string }) => !Object.hasOwn(metadata, id);
  if (entityCache.rawPlugins.first(isObsolete)) entityCache.rawPlugins.removeAll(isObsolete);
}

const firstKey = (record: object | undefined): string | undefined => Object.keys(record ?? {})[0];

const alwaysNeeded = new Set(['shc', 'category', 'tips', 'scenario', 'insight']);

/** The plug-ins that the home needs at once, each as "id@version". */
export function getPluginsByProduct(products: readonly Product[], metadata: PluginMetadata): string[] {
  const owned = new Set(products.map(({ type }) => type));
  if (!isShcQuorelOrVirtual()) owned.add(PRODUCT_TYPE.WENRA_DEVICES);

  const needed: string[] = [];
  for (const [id, { type, versions }] of Object.entries(metadata)) {
    const version = firstKey(versions);
    if (version === undefined) continue;
    const { device, product } = versions[version]?.dependencies ?? {};
    if (
      alwaysNeeded.has(type) ||
      owned.has(firstKey(product) ?? '') ||
      owned.has(getProductTypeFromDeviceDependency(firstKey(device) ?? '')) ||
      id.includes('VRCC') ||
      id.includes('NotificationSender')
    ) {
      needed.push(`${id}@${version}`);
    }
  }
  return needed;
}

/** Leaves out what must not run with this kind of central unit. */
export function filterInvalidPluginMetadata(
  metadata: PluginMetadata,
  shcType: string = getShcType(),
): PluginMetadata {
  const isAllowed = ([, { versions }]: [string, PluginMetadata[string]]) =>
    !versions?.[firstKey(versions) ?? '']?.banned_shc?.includes(shcType);
  return Object.fromEntries(Object.entries(metadata).filter(isAllowed));
}

// Updates of the central unit and of the app

function requiredShcVersion(): string | undefined {
  if (isShcVirtual()) return SHC_VERSIONS.VIRTUAL;
  if (isShcQuorel()) return SHC_VERSIONS.QUOREL;
  if (isShcClassic21()) return SHC_VERSIONS.CLASSIC21;
  if (isShcClassic30()) return SHC_VERSIONS.CLASSIC30;
  log.warn('Cannot decide if an update is required for the following shc.', getShcType(), getShcVersion());
  return undefined;
}

/** Which of the two is too old for the other. */
export function findOutdated(): 'shc' | 'app' | undefined {
  const version = getShcVersion();
  const required = requiredShcVersion();
  // A unit without software may tell "0.0" or nothing.
  if (!Number.parseFloat(version) || !required) return undefined;
  const difference = compareVersions(version, required);
  if (difference < 0) return 'shc';
  return isMobile() && difference > 0 ? 'app' : undefined;
}

/** Shows the takeover that asks for the update. */
export function isUpdateRequired(): boolean {
  const outdated = findOutdated();
  if (outdated === 'shc') showRequiredShcUpdate();
  if (outdated === 'app') showRequiredAppUpdate();
  return outdated !== undefined;
}

export function showLoginError(error: unknown): void {
  log.error('Login error caused by: ', error);
  actions.newTakeOver('LoginError');
}

export const showRequiredAppUpdate = (): void => actions.newTakeOver('ApplicationOutdated');

export function showRequiredShcUpdate(): void {
  actions.newTakeOver('ShcOutdated');
  if (entityCache.relationships.length() === 0) void offerUpdateToOwner();
}

/** At an account's first start on a phone nobody knows yet that the user is the owner, who may update. */
async function offerUpdateToOwner(): Promise<void> {
  const isSameUser = Credentials.untilSignOut();
  try {
    const relationships = await getRelationship();
    if (!isSameUser()) return;
    void entityCache.relationships.set(relationships);
    if (isShcOwner()) actions.newTakeOver('ShcOutdated');
  } catch (error) {
    log.warn('The relationship to the central unit could not be fetched', error);
  }
}
