import { getShc } from '../../data/domain/shcDeviceHelpers.ts';
import type { ActionDto } from '../../records/ruleRecords.ts';
import { newId } from '../../text/uniqueId.ts';
import { createConstantParameter } from './ruleParameterBuilders.ts';

export interface ActionSpec {
  id?: string;
  actionUrl?: string;
  namespace?: string;
  value?: { parameterName: string; value: unknown }[];
}

export function createActionDTO(
  { id, actionUrl, namespace, value }: ActionSpec,
  capabilityId: string,
): ActionDto {
  const product = namespace || getShc()?.product;
  return {
    id: id || newId(),
    type: actionUrl || 'SetState',
    target: `/capability/${capabilityId}`,
    ...(product && { namespace: product }),
    ...(value && {
      params: Object.fromEntries(
        value.map((entry) => [entry.parameterName, createConstantParameter(entry.value)]),
      ),
    }),
  };
}

/** An action that plug-in code made for an interaction takes the place of those built for it of the same type and target. */
export const removeDuplicateActionsFromDTO = (
  actions: readonly ActionDto[],
  made: readonly ActionDto[],
): ActionDto[] =>
  actions.filter(({ type, target }) => !made.some((other) => other.type === type && other.target === target));
