/*
 * Provides the building blocks from which rules are put together: triggers, constraints and
 * actions. partsOf looks up devices by name in one home and returns functions that each give a
 * list, which is empty when the home lacks the device. Callers can therefore join the lists
 * without checking. The functions share a counter that gives each part without a named group a
 * group of its own.
 */
import { generalStatic } from '../../src/config/generalStatic.ts';
import type { ActionDto, ConstraintDto, RuleDto, TriggerDto } from '../../src/records/ruleRecords.ts';
import { idOf } from '../home/chance.ts';
import type { Home } from '../home/home.ts';

const { DEVICE_BY_DEVICE_TAG, EVENT_TYPE_STATE_TYPE, GROUP_ID_TAG, PRODUCT_TYPE, TRIGGER_TYPE } =
  generalStatic;

/**
 * Short form of a rule set. Its rules may leave out fields, which makeRules fills with empty lists
 * and zero.
 */
export interface RuleSet {
  name: string;
  description: string;
  category?: string;
  rules: Partial<RuleDto>[];
  onHomeScreen?: boolean;
  off?: boolean;
  /**
   * Spread after the tags made from the other fields, so an equal key here wins.
   */
  tags?: Record<string, string>;
  internal?: boolean;
}

/**
 * as const keeps the literal type 'Constant', which would otherwise widen to string.
 */
export const constant = (value: unknown) => ({ type: 'Constant' as const, value });

/** The editor shows all parts with one group as one block. */
export const tags = (group: string) => ({
  [GROUP_ID_TAG]: idOf(`group ${group}`),
  [DEVICE_BY_DEVICE_TAG]: 'true',
});

/**
 * The left side reads a property of the event itself: compare('Greater', 'humidity', 65) holds for
 * an event that carries a humidity above 65.
 */
export const compare = (type: string, state: string, value: unknown) => ({
  type,
  params: {
    leftOp: { type: 'GetEventProperty', params: { eventPropertyName: constant(state) } },
    rightOp: constant(value),
  },
});

/**
 * Unlike compare, this reads the state of an entity, so it does not depend on which event came.
 */
const stateOf = (link: string, state: string) => ({
  type: 'GetEntityStateProperty',
  params: { entityId: constant(link), targetPropertyName: constant(state) },
});

/** What the family's rules are made of, over the devices that the home really has: others leave nothing. */
export function partsOf(home: Home) {
  // Rule sets that are to be used together must come from one partsOf call: a second call would
  // start again at 'part 1' and repeat the groups.
  let count = 0;
  /** For a part that stands alone. No two blocks have one group, not even in different rules. */
  const ownTags = () => tags(`part ${++count}`);

  // Returns one link or none, taking the first device of that name and its first capability of the
  // type.
  const linkOf = (device: string, type: string): string[] => {
    const found = [...home.devices.values()].find(({ config }) => config.name === device);
    const capability = [...home.capabilities.values()].find(
      (each) => each.type === type && each.device === `/device/${found?.id}`,
    );
    return capability ? [`/capability/${capability.id}`] : [];
  };

  /** As long as a state has this value. */
  const whileIs = (
    device: string,
    type: string,
    state: string,
    value: unknown,
    group?: string,
  ): ConstraintDto[] =>
    linkOf(device, type).map((link) => ({
      type: 'Equal',
      params: { leftOp: stateOf(link, state), rightOp: constant(value) },
      tags: group ? tags(group) : ownTags(),
    }));

  return {
    linkOf,
    whileIs,

    /** At each event of the device, or when all comparisons hold for it. */
    when: (device: string, type: string, conditions: ConstraintDto[] = [], group?: string): TriggerDto[] =>
      linkOf(device, type).map((source) => ({
        type: TRIGGER_TYPE.EVENT,
        source,
        eventType: EVENT_TYPE_STATE_TYPE,
        conditions,
        tags: group ? tags(group) : ownTags(),
      })),

    /** A trigger that the device's plug-in makes up. */
    custom: (
      device: string,
      type: string,
      subtype: string,
      properties: Record<string, unknown>,
    ): TriggerDto[] =>
      linkOf(device, type).map((source) => ({
        type: TRIGGER_TYPE.CUSTOM,
        subtype,
        source,
        namespace: PRODUCT_TYPE.CORE,
        properties,
        tags: ownTags(),
      })),

    whileClosed: (window: string, group?: string) =>
      whileIs(window, 'WindowDoorSensor', 'isOpen', false, group),

    // InBetween is the left side of a comparison with true. For 18 and 30, leftOp holds 18 and
    // rightOp 30, around the state as operand.
    between: (device: string, type: string, state: string, min: number, max: number): ConstraintDto[] =>
      linkOf(device, type).map((link) => {
        const leftOp = {
          type: 'InBetween',
          params: { operand: stateOf(link, state), leftOp: constant(min), rightOp: constant(max) },
        };
        return {
          type: 'Equal',
          params: { leftOp, rightOp: constant(true) },
          tags: ownTags(),
        };
      }),

    // The id is made from the names and values, for instance 'action Fan SwitchActuator SetState
    // true', so equal calls give equal ids even in different rules. The tags still differ.
    act: (device: string, type: string, action: string, values: Record<string, unknown>, namespace: string) =>
      linkOf(device, type).map((target): ActionDto => ({
        id: idOf(`action ${device} ${type} ${action} ${Object.values(values)}`),
        type: action,
        target,
        namespace,
        params: Object.fromEntries(Object.entries(values).map(([name, value]) => [name, constant(value)])),
        tags: ownTags(),
      })),
  };
}
