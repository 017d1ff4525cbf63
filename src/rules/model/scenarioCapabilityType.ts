/** What a capability or an interaction is for. Triggers count as conditions. */
export const ScenarioCapabilityType = { NONE: 0, CONDITION: 1, ACTION: 2 } as const;
export type ScenarioCapabilityType = (typeof ScenarioCapabilityType)[keyof typeof ScenarioCapabilityType];

/** How much of an interaction its block shows; each level includes those before it. */
export const ScenarioInteractionVisibility = {
  CAPABILITY: 1,
  CAPABILITY_AND_DEVICES: 2,
  CAPABILITY_DEVICE_AND_BEHAVIOUR: 3,
  CAPABILITY_DEVICE_BEHAVIOUR_AND_VALUE: 4,
  ALL: 5,
} as const;
export type ScenarioInteractionVisibility =
  (typeof ScenarioInteractionVisibility)[keyof typeof ScenarioInteractionVisibility];
