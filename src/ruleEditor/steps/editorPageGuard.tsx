import { type ComponentType, useEffect, useState } from 'react';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { getScenarioEditRoute } from '../../rules/model/editorScenarioList.ts';
import { type InteractionKey, InteractionValueStore } from '../../rules/model/interactionValueStore.ts';
import type { Scenario } from '../../rules/model/scenario.ts';
import type { ScenarioInteraction } from '../../rules/model/scenarioInteraction.ts';
import { ScenarioCapabilityList } from '../../rules/offer/scenarioCapabilityList.ts';
import { getScenarioDevices } from '../../rules/offer/scenarioDeviceLines.ts';
import { getCurrentInteraction } from './interactionRoad.ts';

// Links, reloads and steps back open the editor's pages also while what they edit is gone, or another one is being
// edited. Such a page would fail, or write into the wrong rule.

type Params = Partial<InteractionKey>;
type Page = ComponentType<{ params: Params }>;

/** The route to go to in place of the page, if there is one. */
type Detour = (scenario: Scenario, params: Params) => string | undefined;

const noDetour: Detour = () => undefined;

const unlessRuleIsKnown: Detour = (scenario, { ruleId = '' }) =>
  scenario.getRule(ruleId) ? undefined : getScenarioEditRoute(scenario);

const unlessInteractionIsCurrent: Detour = (scenario, params) => {
  const interaction = getCurrentInteraction();
  const isCurrent = interaction?.id === params.interactionId && interaction?.ruleId === params.ruleId;
  return isCurrent ? unlessRuleIsKnown(scenario, params) : getScenarioEditRoute(scenario);
};

const guardedBy =
  (detourFor: Detour) =>
  (Guarded: ComponentType<any>): Page => {
    function Guard(props: { params: Params }) {
      const [detour] = useState(() => {
        const { scenario } = getStore('currentScenario').state;
        return scenario ? detourFor(scenario, props.params) : '/scenarios';
      });
      useEffect(() => {
        if (detour) NavigationHistoryCache.giveWayTo(detour);
      }, [detour]);
      return detour ? null : <Guarded {...props} />;
    }
    // The next rule or interaction is another page.
    return (props) => <Guard key={`${props.params.ruleId}/${props.params.interactionId}`} {...props} />;
  };

/** For pages that need the edited scenario. */
export const withScenario = guardedBy(noDetour);

/** For pages that edit a rule of it. */
export const withRule = guardedBy(unlessRuleIsKnown);

const withInteractionThat = (isReady: (interaction: ScenarioInteraction) => boolean) =>
  guardedBy((scenario, params) => {
    const detour = unlessInteractionIsCurrent(scenario, params);
    if (detour) return detour;
    InteractionValueStore.keepFragments(params as InteractionKey);
    return isReady(getCurrentInteraction()!) ? undefined : getScenarioEditRoute(scenario);
  });

/** For the pages on which one interaction is built. */
export const withInteraction = withInteractionThat(() => true);

// Whoever chooses another kind or other devices, and then steps back past that choice, comes to pages that have nothing
// left to go on from.

/** For the pages that offer what the devices can do. */
export const withAbleDevices = withInteractionThat(({ scenarioCapabilityType, capability, devices }) =>
  devices.some(
    ({ deviceUid }) =>
      ScenarioCapabilityList.getAllByCapabilityClass(scenarioCapabilityType, capability?.nameId, deviceUid)
        .length > 0,
  ),
);

/** For the page of the value: one of the devices has to know the behaviour, or the page would be empty. */
export const withBehaviour = withInteractionThat(
  ({ behaviour, devices }) =>
    behaviour?.item !== undefined &&
    getScenarioDevices(devices, behaviour.behaviourType, behaviour.item).length > 0,
);
