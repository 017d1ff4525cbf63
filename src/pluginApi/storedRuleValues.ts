import { lowerFirst } from 'es-toolkit';
import { getCapability } from '../data/domain/capabilityHelpers.ts';
import type { ActionDto, TriggerDto } from '../records/ruleRecords.ts';
import { getAction, getTrigger } from '../rules/model/behaviourDataHelpers.ts';
import { endsWithSuffix } from '../rules/model/stateSuffix.ts';
import { getIdFromLinkPath } from '../text/linkHelpers.ts';

type Values = Record<string, any>;
/** From the parts that a plug-in has made for an interaction back to the values of its editor page. */
type ValueReader = (deviceId: string, ruleId: string, interactionId: string, names: string[]) => Values;

const halves = ['Top', 'Bottom'];

/** Which half of the lamp the action is for. */
function halfOf({ target }: ActionDto): string {
  const type = getCapability(getIdFromLinkPath(target))?.type ?? '';
  return halves.find((half) => endsWithSuffix(type, half)) ?? '';
}

const actionValues =
  (isNamed: (name: string, parameter: string, action: ActionDto) => boolean): ValueReader =>
  (deviceId, ruleId, interactionId, names) => {
    const values: Values = {};
    for (const { value: action } of getAction(deviceId, ruleId, interactionId)) {
      for (const [parameter, { value }] of Object.entries<{ value?: unknown }>(action?.params ?? {})) {
        for (const name of names) if (isNamed(name, parameter, action)) values[name] = value;
      }
    }
    return values;
  };

export const convertFromActionDTOtoState = actionValues((name, parameter) => name === parameter);

/** The two halves of a lamp have parameters of the same names. */
export const convertFromTopBottomActionDTOtoState = actionValues(
  (name, parameter, action) => lowerFirst(name) === parameter + halfOf(action),
);

export const convertFromCustomTriggerDTOtoState: ValueReader = (deviceId, ruleId, interactionId, names) => {
  const values: Values = {};
  const triggers: TriggerDto[] = getTrigger(deviceId, ruleId, interactionId).map(({ value }) => value);
  for (const name of names.map(lowerFirst)) {
    for (const { properties = {} } of triggers) {
      if (Object.hasOwn(properties, name)) values[name] = properties[name];
    }
  }
  return values;
};

/** `dataObject` is one record, or a list of names and values. */
export function getStateFromPropsForKeys(
  { dataObject }: { dataObject?: object },
  keys: string[],
): Values | undefined {
  if (!dataObject) return undefined;
  const values: Values = {};
  for (const key of keys) {
    const name = lowerFirst(key);
    // What a list inherits, such as `filter`, is no value.
    if (Object.hasOwn(dataObject, name)) values[key] = (dataObject as Values)[name];
    else if (Array.isArray(dataObject)) {
      const entry = dataObject.find((each) => each?.name === name);
      if (entry) values[key] = entry.value;
    }
  }
  return values;
}
