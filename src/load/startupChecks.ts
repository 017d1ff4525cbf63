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
import { skipStoredHome } from '../data/domain/storageReset.ts';
import { isShcOwner } from '../data/domain/users.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions } from '../data/stores/actionSets.ts';
import { getRelationship, getUser } from '../data/transport/accountOperations.ts';
import { Credentials } from '../data/transport/credentials.ts';
import type { ControllerStatus } from '../data/transport/homeOperations.ts';
import { log } from '../log/log.ts';
import { getProductTypeFromDeviceDependency } from '../plugins/productHelpers.ts';
import type { PluginMetadata, Product } from '../records/records.ts';
import { redirectToTermsAndCondition } from '../signIn/accountRedirects.ts';
import { isMobile } from '../signIn/environmentChecks.ts';
import type { LoadGate } from './loadGate.ts';

const { SHC_VERSIONS, PRODUCT_TYPE } = staticConfig.generalStatic;

// What the account saw at its last load

/** Another version of the app may not understand what this one stored, for any account on the phone. */
export function checkAppVersion(): void {
  const { version } = staticConfig.constants;
  if (entityCache.appVersion.get() === version) return;
  log.warn('[App] Application version changed, clearing the cache of all users...');
  for (const account of Object.keys(entityCache.slots.get() ?? {})) void entityCache.destroy(account);
  clearVersionSlots();
  entityCache.appVersion.set(version);
}

/** The account may have another central unit by now. */
export function forgetFormerHome(): void {
  const serial = Credentials.serialNumber;
  if (currentSlot().serial === serial) return;
  skipStoredHome(true);
  changeSlot({ serial });
}

/** Of all accounts. */
export function clearVersionSlots(): void {
  const none = { config: 0, productHash: '', pluginMetadataHash: '', userDataVersion: 0 };
  entityCache.slots.set(mapValues(entityCache.slots.get() ?? {}, (slot) => ({ ...slot, ...none })));
}

/** What the central unit reports of itself. */
export function noteUnit(status: ControllerStatus): void {
  const { appVersion, controllerType = '' } = status.gateway;
  // The index is that of one kind of unit, its hash that of all kinds.
  if (controllerType !== currentSlot().shcType) changeSlot({ pluginMetadataHash: '0' });
  changeSlot({ config: configVersionOf(status), shcFullVersion: appVersion, shcType: controllerType });
  recallUnit();
}

/** While it cannot be asked it is taken for what it was. */
export function recallUnit(): void {
  const { shcFullVersion, shcType = '' } = currentSlot();
  if (shcFullVersion) setCurrentShcVersion(shcFullVersion, shcType);
}

/** "1.2.9.0" is kept as "1.2". */
export const setCurrentShcVersion = (fullVersion: string, type: string): void =>
  setCurrentShc(fullVersion.split('.').slice(0, 2).join('.'), type);

// Which plug-ins to fetch

export function removeObsoletePlugins(metadata: PluginMetadata): void {
  const isObsolete = ({ id }: { id: string }) => !Object.hasOwn(metadata, id);
  if (entityCache.rawPlugins.first(isObsolete)) entityCache.rawPlugins.removeAll(isObsolete);
}

const firstKey = (record: object | undefined): string | undefined => Object.keys(record ?? {})[0];

const alwaysNeeded = new Set(['shc', 'category']);

/** The plug-ins that the home needs at once, each as "id@version". Templates, insights and tips come later. */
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

/** Opens the page with the terms if they are to be accepted anew. */
export async function checkTermsOfUser(force: boolean, gate: LoadGate): Promise<void> {
  const now = Math.floor(Date.now() / 1000);
  const idleTime = staticConfig.generalStatic.APP_MAX_IDLE_TIME / 1000;
  const isDue = force || now - (entityCache.termsLastCheck.get() ?? 0) > idleTime;
  if (!isMobile() || !isDue) return;
  const { data } = await gate.fetch('getUser', () => gate.askUnlessSilent(getUser));
  if (!data) throw new Error('The user record has no data');
  entityCache.termsLastCheck.set(Math.floor(Date.now() / 1000));
  if (data.latestTaCAccepted !== true) await redirectToTermsAndCondition();
}
