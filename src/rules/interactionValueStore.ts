import { onDeInitialize } from '../data/deInitialisation.ts';

/** Rule fragments that plug-ins made for the rule being edited, by rule and interaction. */
const fragments = new Map<string, Map<string, unknown[]>>();

export const InteractionValueStore = {
  deleteRule: (ruleId: string): void => void fragments.delete(ruleId),
  deleteInteraction: (ruleId: string, interactionId: string): void =>
    void fragments.get(ruleId)?.delete(interactionId),
  clear: (): void => fragments.clear(),
};

onDeInitialize(() => InteractionValueStore.clear());
