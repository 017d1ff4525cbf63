import { noop } from 'es-toolkit';
import { staticConfig } from '../config/staticConfig.ts';
import { retryOnce } from '../data/domain/askAgain.ts';
import { toShcTime } from '../data/domain/shcTimeHelpers.ts';
import type { Dayjs } from '../data/domain/time.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { putHomeState, type StateItem } from '../data/transport/accountOperations.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { getStateValue, item } from './presenceHelpers.ts';

interface Activity {
  type: 'member' | 'capability';
  /** The member's phone, or the device that has seen something. */
  deviceId?: string;
  time?: Dayjs;
  id: string;
  name?: string;
}

const stateOf = (name: string): any => getStateValue(entityCache.homeStates.value(), name);

const answers: Record<string, boolean> = { Yes: true, No: false };
const answerOf = (name: string): boolean | undefined => answers[stateOf(name)];

/** Who or what can have been active, by the back end's name for it. */
const causes: Record<string, (id: string) => Omit<Activity, 'time' | 'id'> | undefined> = {
  Member(id) {
    const member = entityCache.homeMembers.first((each) => each.id === id);
    return member && { type: 'member', deviceId: member.config.presenceDeviceId, name: member.config.name };
  },
  LogicalDevice(id) {
    const capability = entityCache.capabilityConfigs.first(({ capabilityId }) => capabilityId === id);
    return capability && { type: 'capability', deviceId: capability.id, name: capability.config.name };
  },
};

async function writeAll(items: StateItem[]): Promise<void> {
  const writes = await Promise.allSettled(items.map((each) => retryOnce(putHomeState(each))));
  const failed = writes.find(({ status }) => status === 'rejected') as PromiseRejectedResult | undefined;
  if (failed) throw failed.reason;
}

/** While the home is busy, a choice is sent again and again: the next one waits, or it would be undone. */
let lastChoice: Promise<void> = Promise.resolve();

/** Whether somebody is at home, and how the home knows. */
export const homeStateModel = {
  get mode(): 'Auto' | 'Set' | undefined {
    return stateOf('mode');
  },
  get auto(): boolean {
    return homeStateModel.mode === 'Auto';
  },
  get atHome(): { somebody?: boolean; member?: boolean } {
    return { somebody: answerOf('somebodyAtHome'), member: answerOf('memberAtHome') };
  },
  get activityDetected(): boolean | undefined {
    return answerOf('deviceActivityDetected');
  },
  get lastActivity(): Activity | undefined {
    const id = stateOf('triggerEntityId');
    const found = causes[stateOf('triggerEntityType')]?.(id);
    const time = stateOf('triggerEntityTime');
    return found && { ...found, id, time: time ? toShcTime(time) : undefined };
  },

  /** "auto" lets the home decide; "somebody" and anything else is the user's own word. */
  async setPresence(kind: string): Promise<void> {
    const items =
      kind === 'auto'
        ? [item('mode', 'Auto')]
        : [item('somebodyAtHome', kind === 'somebody' ? 'Yes' : 'No'), item('mode', 'Set')];
    const isSameUser = Credentials.untilSignOut();
    const end = Date.now() + staticConfig.generalStatic.LONG_TIMEOUT;
    const choice = lastChoice.then(async () => {
      if (!isSameUser()) return;
      // As with one that is repeated: the phone may have been offline for hours, and somebody has come home.
      if (Date.now() >= end) throw new Error('The choice has waited for too long');
      await writeAll(items);
    });
    lastChoice = choice.catch(noop);
    await choice;
  },
};
