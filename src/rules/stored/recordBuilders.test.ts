/*
 * Pins down the exact records that the builders for actions, conditions and triggers make, and how
 * links are read back from conditions. The expected parts are written out by hand through constant
 * and stateOf, so a change in the builders' own helpers shows up here. The tests share the devices
 * and capabilities that are set before each of them.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import type { Device } from '../../records/records.ts';
import type { EquationPart } from '../../records/ruleRecords.ts';
import { createActionDTO } from './actionDtoBuilders.ts';
import {
  createConstraintConditionDTO,
  createFunctionWithTwoParams,
  createWhileInBetweenConstraint,
} from './constraintDtoBuilders.ts';
import { addGroupBehaviourTag } from './dtoTagHelpers.ts';
import { getCalendarLink, getCapabilityLinkForBehaviour } from './ruleLinkHelpers.ts';
import { createCustomTriggerDTO, createTriggerConditionDTO } from './triggerDtoBuilders.ts';

vi.mock('../../data/storage/localDatabase.ts');

const { GROUP_ID_TAG, DEVICE_BY_DEVICE_TAG, TRIGGER_TYPE, SHC_QUOREL } = staticConfig.generalStatic;

const constant = (value: unknown): EquationPart => ({ type: 'Constant', value });
const stateOf = (id: string, state: string): EquationPart => ({
  type: 'GetEntityStateProperty',
  params: { entityId: constant(`/capability/${id}`), targetPropertyName: constant(state) },
});

beforeEach(() => {
  // Of the heater only a capability is set up, not a device; that is enough to find its set point
  // below.
  const unit = { id: 'unit', product: 'core.ORX', type: SHC_QUOREL, version: '1.0', config: {} } as Device;
  entityCache.devices.setWith([unit], ({ id }) => id);
  // Nothing waits for this call, so the tests need the configs to be there as soon as it returns.
  void entityCache.capabilityConfigs.set(
    [
      { id: 'heater', capabilityId: 'setpoint', type: 'RoomSetpoint' },
      { id: 'unit', capabilityId: 'calendar', type: 'Calendar' },
    ].map((capability) => ({ ...capability, device: `/device/${capability.id}`, config: {} })),
  );
});

test('functions name their operands in their own way', () => {
  // Modulo calls its operands dividend and divisor, where the comparison below has leftOp and
  // rightOp.
  expect(createFunctionWithTwoParams('Modulo', 7, 2)).toEqual({
    type: 'Modulo',
    params: { dividend: constant(7), divisor: constant(2) },
  });
  // The 0 must arrive as the right operand and not be taken for a missing value.
  expect(createTriggerConditionDTO('index', 0, '')).toEqual({
    type: 'Equal',
    params: {
      leftOp: { type: 'GetEventProperty', params: { eventPropertyName: constant('index') } },
      rightOp: constant(0),
    },
  });
});

test('a state is compared with a value, a range or another state of its device', () => {
  const spec = { stateName: 'temperature', capabilityId: 'sensor', device: 'heater', operator: 'Greater' };
  const leftOp = stateOf('sensor', 'temperature');
  expect(createConstraintConditionDTO({ ...spec, value: 0 })).toEqual({
    type: 'Greater',
    params: { leftOp, rightOp: constant(0) },
  });

  // The operator "Greater" of the spec has no effect on a range: 18 and 22 become the operands of
  // InBetween, whose result is compared with true.
  const range = createWhileInBetweenConstraint({ ...spec, min: 18, max: 22 });
  expect(range).toEqual({
    type: 'Equal',
    params: {
      leftOp: {
        type: 'InBetween',
        params: { operand: leftOp, leftOp: constant(18), rightOp: constant(22) },
      },
      rightOp: constant(true),
    },
  });
  // The state sits one level deeper than in a plain comparison, as the operand of InBetween, and
  // its link must still be found.
  expect(getCapabilityLinkForBehaviour(range, 'Conditions')).toBe('/capability/sensor');

  const dependent = { dependentState: 'pointTemperature', dependentCapabilityType: 'RoomSetpoint' };
  const rightOp = stateOf('setpoint', 'pointTemperature');
  // Without a value the right side is the state of the RoomSetpoint capability that belongs to the
  // same device, here "setpoint" of the heater.
  expect(createConstraintConditionDTO({ ...spec, ...dependent }).params).toEqual({ leftOp, rightOp });
  // The lamp has no such capability, so the comparison falls back on the constant 5.
  const elsewhere = createConstraintConditionDTO({ ...spec, ...dependent, device: 'lamp', value: 5 });
  expect(elsewhere.params?.rightOp).toEqual(constant(5));
});

test('what a plug-in leaves out is filled in', () => {
  // The id is new each time, so only its form can be checked: 32 hexadecimal digits. The namespace
  // equals the product of the unit set up above.
  expect(createActionDTO({}, 'lamp')).toEqual({
    id: expect.stringMatching(/^[0-9a-f]{32}$/),
    type: 'SetState',
    target: '/capability/lamp',
    namespace: 'core.ORX',
  });
  const values = [{ parameterName: 'level', value: 5 }];
  // The list of names and values becomes one map of properties.
  expect(createCustomTriggerDTO({ values }, 'c')).toEqual({
    type: TRIGGER_TYPE.CUSTOM,
    subtype: 'SetState',
    source: '/capability/c',
    properties: { level: 5 },
  });
});

test('the tags of a group end the map', () => {
  const record = { tags: { [GROUP_ID_TAG]: 'old', other: 1 } };
  addGroupBehaviourTag(record, 'new');
  // Compared as a list of entries, because toEqual ignores the order of keys in an object. The old
  // group id stood first and must now follow "other".
  expect(Object.entries(record.tags)).toEqual([
    ['other', 1],
    [GROUP_ID_TAG, 'new'],
    [DEVICE_BY_DEVICE_TAG, 'false'],
  ]);
});

test('conditions on the present time belong to the calendar of the unit; others without a link to nobody', () => {
  const dayOfWeek = { type: 'BitAnd', params: { leftOp: { type: 'GetDayOfWeek' }, rightOp: constant(3) } };
  const condition = (operand: EquationPart) => ({
    type: 'Equal',
    params: { leftOp: { type: 'Or', params: { operand_1: operand } }, rightOp: constant(true) },
  });
  // Without a leading slash, unlike the links of the other capabilities.
  const calendar = 'capability/calendar';
  expect(getCalendarLink(condition({ type: 'GetCurrentDateTime' }))).toBe(calendar);
  // The day of the week lies below Equal, Or, Greater and BitAnd, so the search has to go all the
  // way down.
  expect(getCalendarLink(condition({ type: 'Greater', params: { leftOp: dayOfWeek } }))).toBe(calendar);
  // Holds only constants: both lookups must answer undefined instead of failing.
  const ofWizard = { type: 'Or', params: { operand_1: condition(constant(1)) } };
  expect(getCalendarLink(ofWizard)).toBeUndefined();
  expect(getCapabilityLinkForBehaviour(ofWizard, 'Conditions')).toBeUndefined();
});
