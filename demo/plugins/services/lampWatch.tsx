/*
 * Follows the first lamp that can be switched, lists its latest changes, and creates or deletes a
 * rule that switches it off two hours after it went on. LampWatch gets the lamp from useLamp,
 * which also has `watch` listen for state changes. That listener stores the change in the app's
 * custom content and then redraws the views that are mounted. RuleOf finds its rules by a tag, and
 * waits for the unit's confirmation before its button is free again.
 */
import { useEffect, useState } from 'react';
import type { Exported, PluginRecord } from '../../../src/records/pluginRecord.ts';
import { components, core, shared } from '../parts/host.ts';
import { wording } from '../parts/wording.ts';

const localization = wording({
  Name: ['Lamp watch', 'Lampenwächter'],
  Description: [
    'Follows a lamp, and switches it off when you forget it.',
    'Behält eine Lampe im Auge und schaltet sie aus, wenn Sie sie vergessen.',
  ],
  OnSince: ['On since:', 'An seit:'],
  OffSince: ['Off since:', 'Aus seit:'],
  NoLamp: ['There is no lamp in this home yet', 'In diesem Zuhause gibt es noch keine Lampe'],
  SwitchLamp: ['Switch the lamp', 'Lampe schalten'],
  Noticed: ['Noticed', 'Bemerkt'],
  Nothing: ['Nothing yet', 'Noch nichts'],
  SwitchedOn: ['Switched on', 'Eingeschaltet'],
  SwitchedOff: ['Switched off', 'Ausgeschaltet'],
  Forgotten: ['When you forget it', 'Wenn Sie sie vergessen'],
  RuleName: ['Forgotten lamp', 'Vergessene Lampe'],
  RuleText: [
    'The lamp goes out two hours after it was switched on.',
    'Die Lampe geht zwei Stunden nach dem Einschalten aus.',
  ],
  AddRule: ['Create the rule', 'Regel erstellen'],
  DeleteRule: ['Delete the rule', 'Regel löschen'],
  Failed: [
    'That did not work. Please try again.',
    'Das hat nicht geklappt. Bitte versuchen Sie es noch einmal.',
  ],
});

const { BasicElements, Header, SwitchSelectBox } = components;
const say = (tag: string): string => core.localize(tag);

const [state, capabilityType, ownTag] = ['onState', 'SwitchActuator', 'LampWatch'];
/**
 * In seconds: 2 × 60 × 60.
 */
const twoHours = 7200;

/** The first lamp of the home that is switched on and off. */
function findLamp() {
  // A lamp without the switch capability gives undefined and is passed over. If the first lacks it
  // and the second has it, the second is taken; if none has it, the result is undefined, and the
  // page says that there is no lamp.
  const { getCapabilityByDeviceIdAndCapabilityType: find } = shared.sharedCapabilities();
  const lamps = shared.sharedDeviceOperations().getDevicesByCategories(['TCLightId']);
  return lamps.map(({ id }) => find(id, capabilityType)).find((capability) => capability !== undefined);
}
type Lamp = NonNullable<ReturnType<typeof findLamp>>;

const stateOf = (lamp: Lamp) => shared.sharedCapabilities().getCapabilityStateByDeviceId(lamp.id, state);

// What was noticed is kept while other pages are open. At the sign-out the app clears it away.

interface Change {
  isOn: boolean;
  time?: string;
}
const changes = (): Change[] => shared.getCustomContentStore().getCustomContentData().lampChanges ?? [];

/**
 * The listener in `watch` outlives the views. It reaches them through this set, which each view
 * joins when mounted and leaves when unmounted.
 */
const redraws = new Set<() => void>();
const redrawAll = () => redraws.forEach((redraw) => redraw());

/**
 * The capability that is listened to already. It belongs to the module and not to a view, so
 * opening the page again doesn't register a second listener, which could store the same change
 * twice.
 */
let watched: string | undefined;
function watch(lamp: Lamp): void {
  if (watched === lamp.capabilityId) return;
  watched = lamp.capabilityId;
  shared.pluginEventHandler().registerEventNotification(watched, 'StateChanged', '', () => {
    // The app has taken the event over before.
    const { value: isOn, lastChanged: time } = stateOf(lamp)!.stateEntity[state]!;
    const { getCustomContentData, setCustomContentData } = shared.getCustomContentStore();
    // Newest first, and five at most: when five are stored, the new one goes to the front and the
    // oldest drops off the end.
    const lampChanges = [{ isOn, time }, ...changes()].slice(0, 5);
    // The present content is spread first, so that whatever else is kept there survives and
    // `lampChanges` alone is replaced.
    setCustomContentData({ ...getCustomContentData(), lampChanges });
    redrawAll();
  });
}

/** Draws anew whenever the lamp or its rule changes. */
function useLamp(): Lamp | undefined {
  // The number is never read. Counting up gives React a different value each time, and that makes
  // it draw.
  const [, setCount] = useState(0);
  const lamp = findLamp();
  useEffect(() => {
    const redraw = () => setCount((count) => count + 1);
    redraws.add(redraw);
    // No event tells that the app has given up an order.
    const unsubscribe = core.stores.capabilityStateStore.subscribe(redraw);
    if (lamp) watch(lamp);
    // Ends the redraws of this view, but not the listening begun by `watch`: changes are still
    // noted while no view is open.
    return () => {
      redraws.delete(redraw);
      unsubscribe();
    };
  }, [lamp]);
  return lamp;
}

/**
 * Takes only rules with this plug-in's tag, which addRule sets. Other rules for the same lamp
 * neither change the button nor get deleted.
 */
const ownRules = (lamp: Lamp) =>
  shared
    .sharedDeviceOperations()
    .getInteractionsForDevice(lamp.id)
    .filter(({ tags }) => tags?.[ownTag]);

/** Resolves once the unit has taken the change over. */
const confirmed = (id: string, status: 'Updated' | 'Deleted') =>
  new Promise<void>((resolve) => {
    const { registerEventNotification, unregisterEventNotification } = shared.pluginEventHandler();
    // The listener removes itself at the first matching event, so each promise leaves nothing
    // registered once it has resolved.
    registerEventNotification(id, 'ConfigurationChanged', status, () => {
      unregisterEventNotification(id, 'ConfigurationChanged', status);
      resolve();
    });
  });

async function addRule({ capabilityId }: Lamp): Promise<void> {
  const { createActionDTO, createTriggerConditionDTO, createTriggerWithNoConditionsDTO } =
    shared.sharedScenarios();
  const { GROUP_ID_TAG, DEVICE_BY_DEVICE_TAG } = shared.statics().interactionTags;
  // A function and not a constant, because the trigger and the action each need a group id of
  // their own.
  const grouped = () => ({ tags: { [GROUP_ID_TAG]: shared.uuid(), [DEVICE_BY_DEVICE_TAG]: 'true' } });
  const isOn = {
    ...createTriggerWithNoConditionsDTO(capabilityId),
    conditions: [createTriggerConditionDTO(state, true)],
    ...grouped(),
  };
  const switchOff = createActionDTO({ value: [{ parameterName: state, value: false }] }, capabilityId);
  const id = shared.uuid();
  // Listening starts before the post, as the event could arrive while the request is still under
  // way. That is also why the id is made here and not taken from the answer.
  const done = confirmed(id, 'Updated');
  await shared.sharedNetworkServices().postScenario({
    id,
    name: say('RuleName'),
    tags: { [ownTag]: 'true' },
    rules: [
      {
        id: shared.uuid(),
        triggers: [isOn],
        constraints: [],
        conditionsEvaluationDelay: twoHours,
        actions: [{ ...switchOff, ...grouped() }],
      },
    ],
  });
  await done;
}

async function deleteRules(lamp: Lamp): Promise<void> {
  const rules = ownRules(lamp);
  // One promise for each rule, all set up before the deletion is sent. With two rules, both must
  // be confirmed before the function resolves.
  const done = rules.map(({ id }) => confirmed(id, 'Deleted'));
  await shared.sharedDeviceOperations().deleteInteractions(rules);
  await Promise.all(done);
}

function RuleOf({ lamp }: { lamp: Lamp }) {
  const [progress, setProgress] = useState<'idle' | 'busy' | 'failed'>('idle');
  // Read anew with each draw and not kept as state. After a confirmed change, setting the progress
  // to 'idle' brings the draw in which the button turns from creating to deleting, or back.
  const hasRule = ownRules(lamp).length > 0;
  const change = () => {
    setProgress('busy');
    // Both ways end here: success frees the button, and a failure frees it too but shows the
    // message. The next click sets 'busy', which takes the message away.
    (hasRule ? deleteRules(lamp) : addRule(lamp)).then(
      () => setProgress('idle'),
      () => setProgress('failed'),
    );
  };
  return (
    <>
      <BasicElements.SectionHeaderMain>{say('Forgotten')}</BasicElements.SectionHeaderMain>
      <BasicElements.ListItemInfo>{say('RuleText')}</BasicElements.ListItemInfo>
      {progress === 'failed' && <p role="alert">{say('Failed')}</p>}
      <button
        type="button"
        className={hasRule ? 'button_square negative' : 'button_square positive'}
        disabled={progress === 'busy'}
        onClick={change}
      >
        {say(hasRule ? 'DeleteRule' : 'AddRule')}
      </button>
    </>
  );
}

function LampWatch() {
  const lamp = useLamp();
  // Undefined without a lamp, and also when the lamp has no state yet; both lead to the same line
  // of text. Further down, the text takes its value from `stateEntity`, while the switch shows
  // `targetValue`, so the two can differ for a while.
  const current = lamp && stateOf(lamp);
  if (!current) return <BasicElements.ListItemMain title={say('NoLamp')} isTopLevel />;

  const { getDeviceLastChangedStateFormattedDate: timeText } = shared.sharedUtilities();
  const { value: isOn, lastChanged } = current.stateEntity[state]!;
  const { getDevice } = shared.sharedDeviceOperations();
  return (
    <>
      <BasicElements.ListItemMain title={getDevice(lamp.id)?.config.name} isTopLevel>
        <p>
          {say(isOn ? 'OnSince' : 'OffSince')} {timeText(lastChanged)}
        </p>
      </BasicElements.ListItemMain>
      <SwitchSelectBox
        value="lamp"
        label={say('SwitchLamp')}
        checked={current.targetValue}
        onChange={({ status }) => shared.capabilityStateChangeRequested(current, status)}
      />
      <BasicElements.SectionHeaderMain>{say('Noticed')}</BasicElements.SectionHeaderMain>
      {changes().length === 0 && <BasicElements.ListItemMain title={say('Nothing')} />}
      {changes().map(({ isOn: wentOn, time }) => (
        <BasicElements.ListItemMain key={time} title={say(wentOn ? 'SwitchedOn' : 'SwitchedOff')}>
          <p>{timeText(time)}</p>
        </BasicElements.ListItemMain>
      ))}
      <RuleOf lamp={lamp} />
    </>
  );
}

const LampWatchPage = () => (
  <>
    <Header localisedTitle={say('Name')} />
    <BasicElements.MainContentFrame>
      <LampWatch />
    </BasicElements.MainContentFrame>
  </>
);

/** Knows the app by what it hands out, and by nothing else. */
export const lampWatchService = (): Exported<PluginRecord> => ({
  localization,
  AppName: 'Name',
  Description: 'Description',
  Routes: [{ url: '/lampWatch', component: LampWatchPage, menu: true }],
  Info: { CustomUiJsPage: LampWatch },
});
