import { partition } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import { callPlugin } from '../../data/domain/pluginCalls.ts';
import { log } from '../../log/log.ts';
import type { BehaviourType } from '../../records/ruleDeclarations.ts';
import type { ActionDto, ConstraintDto, TriggerDto } from '../../records/ruleRecords.ts';
import type { BehaviourModel } from '../model/behaviourItem.ts';
import { getBehaviourModel } from '../offer/behaviourModel.ts';
import { getActionsByDeviceUidAndCapabilityType } from '../offer/scenarioActionHelpers.ts';
import { getBehavioursByDeviceUidAndCapabilityType } from '../offer/scenarioBehaviourHelpers.ts';
import { getWhenCapabilityByBehaviourMappingIdAndDeviceUid } from '../offer/whenCapabilityHelpers.ts';
import {
  getCalendarLink,
  getCapabilityFromLinkDTO,
  getCapabilityLinkForBehaviour,
  getDeviceUidFromLinkDTO,
  type RulePart,
} from './ruleLinkHelpers.ts';

const { EVENT_TYPE_STATE_TYPE, OPERATOR_UNKNOWN, PLUGIN_BEHAVIOUR_ID, TRIGGER_TYPE, WHEN_STATE_CHANGES_ID } =
  staticConfig.generalStatic;

type Candidates = readonly BehaviourModel[];

const onlyOne = (candidates: Candidates): string | undefined =>
  candidates.length === 1 ? candidates[0]!.id : undefined;

const isFixed = ({ value }: BehaviourModel): boolean => value != null;

/** What such a behaviour looks like in a rule only its plug-in knows. */
const isWrittenByPlugin = ({ skipDefaultAction, advancedSettings }: BehaviourModel): boolean =>
  Boolean(skipDefaultAction || advancedSettings?.length);

/** "Lock" has the fixed value true, and a stored "false" unlocks. Other apps may store the value as text. */
const isOtherValue = (behaviour: BehaviourModel, stored: unknown): boolean =>
  behaviour.value != null &&
  stored != null &&
  String(behaviour.value) !== String(stored) &&
  !isWrittenByPlugin(behaviour);

const isStateChange = ({ id }: BehaviourModel): boolean => Boolean(id?.includes(WHEN_STATE_CHANGES_ID));

/** "Sees somebody": nothing is compared. */
const isAnyEvent = (each: BehaviourModel): boolean =>
  Boolean(each.noUiValue) && !isFixed(each) && !isWrittenByPlugin(each);

function idOfAction({ type, params = {} }: ActionDto, offered: Candidates): string | undefined {
  let ofType = offered.filter(({ actionUrl }) => actionUrl === type);
  // An action without a URL is stored as a change of state.
  if (!ofType.length && type === 'SetState') ofType = offered.filter(({ actionUrl }) => !actionUrl);

  const names = Object.keys(params);
  const valueOf = (name = 'value') => params[name]?.value;
  // The value of an action that has a value page is only where that begins.
  ofType = ofType.filter((each) => !each.noUiValue || !isOtherValue(each, valueOf(each.stateName)));
  const byFirst = ofType.filter(({ stateName }) => !stateName || stateName === names[0]);
  // "Red" may be stored as a mode, a hue and a saturation, of which the plug-in names the hue.
  const byAny = ofType.filter(({ stateName = '' }) => names.includes(stateName));
  // It may also switch on. The app itself would send that alone.
  const ofSeveral = names.length > 1 ? byAny.filter(isWrittenByPlugin) : [];
  const id =
    onlyOne(ofType) ??
    onlyOne(ofSeveral) ??
    onlyOne(ofType.filter((each) => isFixed(each) && valueOf(each.stateName) === each.value)) ??
    onlyOne(byFirst);
  if (id) return id;

  const open = ofType.filter((each) => !isFixed(each));
  const recognised = new Set(
    open.filter(({ jsMappingFunction }) => {
      const { propertyName = '', evaluateFunction } = jsMappingFunction ?? {};
      return callPlugin(() => evaluateFunction?.({ [propertyName]: params[propertyName] })) === true;
    }),
  );
  return (
    onlyOne([...recognised]) ??
    (byFirst.length ? undefined : onlyOne(byAny)) ??
    onlyOne(open.filter((each) => !recognised.has(each)))
  );
}

/** What a comparison names: states and their capabilities. A range names them one level deeper. */
function namesIn(comparison: ConstraintDto | undefined): unknown[] {
  const left = comparison?.params?.leftOp;
  const { params } = (left?.type === 'InBetween' ? left.params?.operand : left) ?? {};
  return Object.entries(params ?? {}).flatMap(([name, { value }]) => [name, value]);
}

/** Those whose state is among the names. */
const ofSameState = (
  candidates: Candidates,
  names: readonly unknown[],
  behaviourType: 'Triggers' | 'Conditions',
  deviceUid: string,
): Candidates =>
  candidates.filter(({ id }) => {
    const capability = getWhenCapabilityByBehaviourMappingIdAndDeviceUid(id!, deviceUid, behaviourType);
    return capability?.stateName !== undefined && names.includes(capability.stateName);
  });

/** A wall button may tell a long press by an event of its own. Where no class has that event, all are left. */
function ofSameEvent(candidates: Candidates, eventType: string | undefined, deviceUid: string): Candidates {
  const alike = candidates.filter(({ id }) => {
    const capability = getWhenCapabilityByBehaviourMappingIdAndDeviceUid(id!, deviceUid, 'Triggers');
    return (capability?.eventType || EVENT_TYPE_STATE_TYPE) === eventType;
  });
  return alike.length ? alike : candidates;
}

function idOfCustomTrigger(
  { subtype, properties = {} }: TriggerDto,
  offered: Candidates,
  deviceUid: string,
): string | undefined {
  const ofKind = offered.filter(({ domainModelTriggerType }) => domainModelTriggerType === subtype);
  const isOpen = (each: BehaviourModel) =>
    !each.domainModelTriggerType && (each.isCustom || isWrittenByPlugin(each));
  if (!ofKind.length) return offered.length === 1 ? onlyOne(offered.filter(isOpen)) : undefined;

  const { operation } = properties;
  const said = Object.values(properties);
  const left =
    ofKind.length === 1 || operation === undefined
      ? ofKind
      : ofKind.filter(({ operator }) => operator === operation);
  const alike = left.length > 1 ? ofSameState(left, said, 'Triggers', deviceUid) : left;
  const isSaid = (each: BehaviourModel) => isFixed(each) && said.includes(each.value);
  return onlyOne(alike) ?? onlyOne((alike.length ? alike : left).filter(isSaid));
}

/** The trigger for any change of a state, when the event compares nothing with a value. */
function idOfStateChange(
  candidates: Candidates,
  comparison: ConstraintDto | undefined,
  deviceUid: string,
): string | undefined {
  if (comparison?.params?.rightOp?.value !== 'null') return candidates.find(isStateChange)?.id;
  const alike = ofSameState(candidates, namesIn(comparison), 'Triggers', deviceUid).filter(
    ({ operator }) => operator === comparison.type,
  );
  return onlyOne(alike) ?? alike.find(isStateChange)?.id;
}

/** For a comparison that no plug-in offers. */
function unknownIdFor(link: string): string | undefined {
  const capability = getCapabilityFromLinkDTO(link);
  if (capability) {
    log.warn(`No mapping id found for ${capability.type}.`);
    return `${capability.type}_${OPERATOR_UNKNOWN}`;
  }
  log.info(`no capability found for interaction with type ${link}.`);
  return undefined;
}

/** "20 % is more than the brightness": the operator says the opposite of what it says in this app's rules. */
const isMirrored = ({ params }: ConstraintDto): boolean => params?.leftOp?.type === 'Constant';

/** The only behaviour on offer need not be the one that was stored. */
const isAnother = (only: BehaviourModel, comparison: ConstraintDto): boolean =>
  !isWrittenByPlugin(only) &&
  (isMirrored(comparison) ||
    Boolean(only.operator && only.operator !== comparison.type) ||
    isOtherValue(only, comparison.params?.rightOp?.value));

export function getBehaviourTemplateIdForTriggerOrCondition(
  part: TriggerDto | ConstraintDto,
  candidates: Candidates,
  behaviourType: 'Triggers' | 'Conditions',
  link: string,
): string | undefined {
  const trigger = behaviourType === 'Triggers' ? (part as TriggerDto) : undefined;
  const comparison = trigger ? trigger.conditions?.[0] : (part as ConstraintDto);
  const { leftOp, rightOp } = comparison?.params ?? {};
  const deviceUid = getDeviceUidFromLinkDTO(link) ?? '';
  const alikeIn = (among: Candidates) => ofSameState(among, namesIn(comparison), behaviourType, deviceUid);
  let left =
    trigger && candidates.length > 1 ? ofSameEvent(candidates, trigger.eventType, deviceUid) : candidates;

  if (left.length > 1) {
    if (trigger) {
      const hasValue = comparison && rightOp?.value !== 'null' && leftOp?.type !== 'HasEventProperty';
      let id: string | undefined;
      if (hasValue || trigger.eventType !== EVENT_TYPE_STATE_TYPE) {
        left = left.filter((each) => !isStateChange(each));
      } else id = idOfStateChange(left, comparison, deviceUid);
      if (id || !comparison) return id ?? onlyOne(left.filter(isAnyEvent)) ?? '';
    }
    if (comparison && isMirrored(comparison)) return unknownIdFor(link);
    left = left.filter(
      (each) => (each.operator || 'Equal') === comparison?.type && !isOtherValue(each, rightOp?.value),
    );
    const unknown = left.length ? undefined : unknownIdFor(link);
    if (unknown) return unknown;
    const comparesStates = Object.keys(rightOp?.params ?? {}).length > 1;
    const id =
      onlyOne(left) ??
      (comparesStates ? onlyOne(left.filter(({ dependentState }) => dependentState)) : undefined);
    if (id) return id;
    const plain = left.filter(({ dependentState }) => !dependentState);
    const alike = alikeIn(plain);
    const [fixed, open] = partition(alike.length ? alike : plain, isFixed);
    const ofValue = fixed.filter(({ value }) => value === rightOp?.value);
    left = ofValue.length ? ofValue : open;
  } else if (left[0] && comparison && isAnother(left[0], comparison)) {
    return unknownIdFor(link);
  }
  if (left.length > 1) left = alikeIn(left);
  const id = onlyOne(left) ?? onlyOne(left.filter(({ isCustom }) => !isCustom));
  if (!id) {
    log.error(
      `No ${behaviourType} behavior template found in plugins for interaction ${link} with type${comparison?.type}`,
    );
  }
  return id;
}

/** The id of the plug-in behaviour that a part of a stored rule stands for. Nothing when there is none. */
export function getBehaviourTemplateId(
  part: RulePart,
  behaviourType: BehaviourType,
  givenLink?: string,
): string | undefined {
  const link =
    givenLink ??
    getCapabilityLinkForBehaviour(part, behaviourType) ??
    (behaviourType === 'Conditions' ? getCalendarLink(part as ConstraintDto) : undefined);
  const deviceUid = link && getDeviceUidFromLinkDTO(link);
  const capability = link && getCapabilityFromLinkDTO(link);
  if (!deviceUid || !capability) {
    log.error(`no capability found for interaction with type ${link ?? part.type}`);
    return undefined;
  }

  // What its plug-in says of it counts, as long as it knows that behaviour.
  const marked = getBehaviourModel(deviceUid, part.tags?.[PLUGIN_BEHAVIOUR_ID], behaviourType);
  if (marked) return marked.id;

  if (behaviourType === 'Actions') {
    const offered = getActionsByDeviceUidAndCapabilityType(deviceUid, capability.type).actions;
    const id = idOfAction(part as ActionDto, offered);
    if (!id) {
      log.error(`No action template found in plugins for interaction ${link} with type${part.type}`);
    }
    return id;
  }

  const offered = getBehavioursByDeviceUidAndCapabilityType(behaviourType, deviceUid, capability.type);
  if (behaviourType === 'Conditions' || part.type === TRIGGER_TYPE.EVENT) {
    return getBehaviourTemplateIdForTriggerOrCondition(part, offered, behaviourType, link);
  }
  const id = idOfCustomTrigger(part as TriggerDto, offered, deviceUid);
  if (!id) {
    log.error(`No custom trigger template found in plugins for interaction with type${part.type}`);
  }
  return id;
}
