/*
 * Finds the link that a stored part of a rule carries, and looks up the device, its uid or the
 * capability behind a link. Triggers and actions hold the link themselves, a condition holds it
 * inside its left operand, and a condition about time gets that of the calendar. The lookups first
 * cut a link down to its id.
 */
import { cloneDeep } from 'es-toolkit';
import { getCapability } from '../../data/domain/capabilityHelpers.ts';
import { getCapabilityByDeviceIdAndCapabilityType } from '../../data/domain/capabilityHelpers.ts';
import { getDeviceByCapabilityId, getDeviceUid } from '../../data/domain/deviceHelpers.ts';
import { getShc } from '../../data/domain/shcDeviceHelpers.ts';
import type { CapabilityConfig, Device } from '../../records/records.ts';
import type { BehaviourType } from '../../records/ruleDeclarations.ts';
import type { ActionDto, ConstraintDto, EquationPart, TriggerDto } from '../../records/ruleRecords.ts';
import { getIdFromLinkPath } from '../../text/linkHelpers.ts';

export type RulePart = TriggerDto | ConstraintDto | ActionDto;

/** The capability or household member that a part of a rule is about. */
export function getCapabilityLinkForBehaviour(
  part: RulePart,
  behaviourType: BehaviourType,
): string | undefined {
  if (behaviourType !== 'Conditions') return (part as TriggerDto).source ?? (part as ActionDto).target;
  // The first of the three that is present wins; the last sits one level deeper, inside an
  // operand.
  const { entityId, memberId, operand } = (part as ConstraintDto).params?.leftOp?.params ?? {};
  return entityId?.value ?? memberId?.value ?? operand?.params?.entityId?.value;
}

const membersOf = (part: EquationPart | undefined): EquationPart[] => Object.values(part?.params ?? {});

/** A condition on the present time names no capability: it belongs to the unit's calendar. */
export function getCalendarLink({ params }: ConstraintDto): string | undefined {
  // The time is either a direct operand of the left side, or the day of the week two levels below
  // one. That path follows first members alone, so the order of the operands matters.
  const isAboutTime = membersOf(params?.leftOp).some(
    (part) => part.type === 'GetCurrentDateTime' || membersOf(membersOf(part)[0])[0]?.type === 'GetDayOfWeek',
  );
  const shc = isAboutTime ? getShc() : undefined;
  const calendar = shc && getCapabilityByDeviceIdAndCapabilityType(shc.id, 'Calendar');
  return calendar && `capability/${calendar.capabilityId}`;
}

export const getDeviceFromLinkDTO = (link: string): Device | undefined =>
  getDeviceByCapabilityId(getIdFromLinkPath(link));

/** A copy. */
export const getCapabilityFromLinkDTO = (link: string): CapabilityConfig | undefined =>
  cloneDeep(getCapability(getIdFromLinkPath(link)));

export const getDeviceUidFromLinkDTO = (link: string): string | undefined =>
  getDeviceUid(getDeviceFromLinkDTO(link));
