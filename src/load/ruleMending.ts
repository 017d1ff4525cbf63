import { changeRecord } from '../data/domain/changeRecord.ts';
import { getDeviceByCapabilityId } from '../data/domain/deviceHelpers.ts';
import { getSharedCapabilities, leaveOutLost } from '../data/domain/lostDevices.ts';
import { createTimestamp } from '../data/domain/shcTimeHelpers.ts';
import { isFriend, isShcOwner } from '../data/domain/users.ts';
import { endWindowReduction, isWindowOpen } from '../data/domain/windowReduction.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { onDeInitialize } from '../data/stores/cleanUps.ts';
import { isGone } from '../data/transport/failureOf.ts';
import { fetchCapability } from '../data/transport/homeOperations.ts';
import { log } from '../log/log.ts';
import type { InteractionDto } from '../records/ruleRecords.ts';

/** The caches may lack it for other reasons: it counts as gone once the home says so. */
const isRemoved = (capabilityId: string): Promise<boolean> =>
  fetchCapability(capabilityId).then(() => false, isGone);

async function mend(scenario: InteractionDto, justRemoved: readonly string[]): Promise<void> {
  const missing = getSharedCapabilities(scenario).filter((id) => !getDeviceByCapabilityId(id));
  const answers = await Promise.all(missing.map(isRemoved));
  const lost = new Set(missing.filter((_id, index) => answers[index]));
  if (lost.size === 0) return;

  const now = createTimestamp();
  let isMended = false;
  const stored = await changeRecord('interaction', scenario.id, (rule) => {
    const mended = leaveOutLost(rule, (id) => lost.has(id));
    if (mended === rule) return;
    isMended = true;
    Object.assign(rule, mended, { created: now, modified: now });
  });
  // Once only: a rule that nothing is left for names what is gone for good, and other rules heat the room, too.
  const isNews = isMended || getSharedCapabilities(stored).some((id) => justRemoved.includes(id));
  // The window that is gone may have been the open one.
  if (isNews && !isWindowOpen(stored)) await endWindowReduction(stored);
}

/**
 * Without one of its windows a rule still turns the heating down, and never up again: it waits for that window to close.
 * So rules and conditions of several devices are stored without those that are gone. Each phone that may do it looks for
 * them after a removal and after a load, for nobody may have been there to see the removal.
 */
export async function mendRules(justRemoved: readonly string[] = []): Promise<void> {
  if (!isShcOwner() && !isFriend(entityCache.relationships.at(0))) return;
  const tell = (error: unknown) => log.warn('A rule still names a device that is gone', error);
  await Promise.all(
    entityCache.scenarios.getAll().map((scenario) => mend(scenario, justRemoved).catch(tell)),
  );
}

const removed: string[] = [];
let timer: ReturnType<typeof setTimeout> | undefined;
onDeInitialize(() => {
  clearTimeout(timer);
  removed.length = 0;
});

/** The devices of a bridge go one by one: after each of them every phone would ask for all that went before. */
export function mendRulesSoon(justRemoved: readonly string[]): void {
  removed.push(...justRemoved);
  clearTimeout(timer);
  timer = setTimeout(() => void mendRules(removed.splice(0)), 1000);
}
