import { type ComponentType, type ReactNode, useEffect } from 'react';
import type { HistoryLocation } from '../../history/hashHistory.ts';
import { getScenarioEditRoute } from '../../rules/model/editorScenarioList.ts';
import type { InteractionKey } from '../../rules/model/interactionValueStore.ts';
import type { Scenario } from '../../rules/model/scenario.ts';
import type { ScenarioInteractionVisibility } from '../../rules/model/scenarioCapabilityType.ts';
import type { ScenarioInteraction } from '../../rules/model/scenarioInteraction.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { FullbleedContainer, MainContentFrame } from '../../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { WizardCancelHeader } from '../wizardCancelHeader.tsx';
import { withInteraction } from './editorPageGuard.tsx';
import { InteractionBlock } from './interactionBlock.tsx';
import { getCurrentInteraction } from './interactionRoad.ts';
import { getTitle } from './scenarioSectionTitle.ts';

export interface InteractionStepParams extends InteractionKey {
  /** Set by a plug-in's page that leads back to the value page. */
  fromJsPage?: string;
}

interface ScreenProps {
  location: HistoryLocation;
  params: InteractionStepParams;
}

export interface InteractionStepProps extends ScreenProps {
  scenario: Scenario;
  /** The editor's current one, which the pages change in place. The rule has its own until they write it there. */
  interaction: ScenarioInteraction;
}

/** The screen of one page of the road on which a trigger, condition or action is built. */
export const interactionStep = (Step: ComponentType<InteractionStepProps>, guard = withInteraction) =>
  guard(
    class InteractionStep extends StoreConnectedPage<ScreenProps, { scenario: Scenario }> {
      constructor(props: ScreenProps) {
        super(props);
        this.connect('currentScenario', ({ scenario }) => ({ scenario }));
      }

      override render() {
        return <Step {...this.props} scenario={this.state.scenario} interaction={getCurrentInteraction()!} />;
      }
    },
  );

interface InteractionStepFrameProps extends Omit<InteractionStepProps, keyof ScreenProps> {
  /** How much of the interaction stands above the choice. */
  visibility: ScenarioInteractionVisibility;
  /** With it there is a button that leads on. */
  onNext?: () => void;
  isNextDisabled?: boolean;
  children: ReactNode;
}

export function InteractionStepFrame(props: InteractionStepFrameProps) {
  const { scenario, interaction, visibility, onNext, isNextDisabled, children } = props;
  // The title is the same on every step: a screen reader begins at the question.
  useEffect(() => {
    const title = document.querySelector('h1:focus');
    const question = title?.closest('.fullbleed_container')?.querySelector<HTMLElement>('.panel_header');
    question?.focus({ preventScroll: true });
  }, []);
  return (
    <FullbleedContainer
      hideButton={!onNext}
      buttonText={coreLocalise('CustomScenario_Next')}
      buttonDisabled={isNextDisabled}
      onButtonClick={onNext}
    >
      <WizardCancelHeader title={getTitle(interaction)} redirectLink={getScenarioEditRoute(scenario)} />
      <MainContentFrame>
        <InteractionBlock
          interaction={interaction}
          scenario={scenario}
          interactionConditionVisibility={visibility}
          showEmptySection
        />
        {children}
      </MainContentFrame>
    </FullbleedContainer>
  );
}
