/*
 * Two pages that set a time with a slider: the delay of a rule and the freeze time of the
 * scenario. TimerPage holds the common flow: it connects to the current scenario, gets the
 * starting value through read, keeps the slider's position in its own state, and on saving passes
 * the clamped value to write and returns to the editor. The subclasses supply texts, name and
 * storage; the delay page also takes its range and its lock from the rule.
 */
import { clamp } from 'es-toolkit';
import type { TextTag } from '../../config/laterTexts.ts';
import { currentScenarioActions } from '../../rules/model/currentScenarioActions.ts';
import { getScenarioEditRoute } from '../../rules/model/editorScenarioList.ts';
import type { Scenario } from '../../rules/model/scenario.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ListItemInfo, ListItemMain } from '../../ui/lists/listItems.tsx';
import { FullbleedContainer, MainContentFrame } from '../../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { Slider } from '../../ui/sliders/slider.tsx';
import { boundsOf, type SliderRange } from '../../ui/sliders/sliderValues.ts';
import { WizardCancelHeader } from '../wizardCancelHeader.tsx';
import { withRule, withScenario } from './editorPageGuard.tsx';

/** Seconds, finer where they are few: each point has the step that is taken from there on. */
const defaultRange: SliderRange = {
  min: [0],
  '25%': [10, 10],
  '50%': [60, 60],
  '75%': [3600, 3600],
  max: [86400],
};

/**
 * The scenario comes from the store, while seconds is the page's draft and is read from the
 * scenario only once, in the constructor.
 */
interface State {
  scenario: Scenario;
  seconds: number;
}

/** One time of the scenario, on a page of its own. Nothing changes until it is saved. */
abstract class TimerPage<P> extends StoreConnectedPage<P, State> {
  protected abstract readonly texts: { title: TextTag; description: TextTag };
  protected abstract readonly name: string;

  constructor(props: P) {
    super(props);
    this.connect('currentScenario', ({ scenario }) => scenario && { scenario });
    // Must follow connect, which puts the scenario into the state. This runs before the fields of
    // a subclass are set, so read may not rely on name, texts or private members.
    Object.assign(this.state, { seconds: this.read(this.state.scenario) });
  }

  protected abstract read(scenario: Scenario): number;
  protected abstract write(seconds: number): void;

  protected get range(): SliderRange {
    return defaultRange;
  }
  protected get isReadOnly(): boolean {
    return false;
  }

  /**
   * With a range from 60 to 3600 and a stored delay of 0, saving without touching the slider
   * writes 60. The value is written before the page is left.
   */
  #onSaveButtonClicked = (): void => {
    // As the slider shows it: a template's range may begin above a rule without a delay.
    this.write(clamp(this.state.seconds, ...boundsOf(this.range)));
    this.goBackTo(getScenarioEditRoute(this.state.scenario));
  };

  override render() {
    const { name, texts, range, isReadOnly } = this;
    const { scenario, seconds } = this.state;
    return (
      <FullbleedContainer
        buttonText={coreLocalise('SaveButtonTag')}
        buttonDisabled={isReadOnly}
        onButtonClick={this.#onSaveButtonClicked}
      >
        <WizardCancelHeader title={coreLocalise(texts.title)} redirectLink={getScenarioEditRoute(scenario)} />
        <MainContentFrame>
          <ListItemInfo>{coreLocalise(texts.description)}</ListItemInfo>
          <ListItemMain>
            <Slider
              dataObject={[{ name, value: seconds }]}
              dataObjectSupplied
              propertyName={name}
              range={range}
              step="1"
              valueTags={{ 0: 'OFF' }}
              displayName={coreLocalise('TimeText')}
              sliderType="time"
              disabled={isReadOnly}
              onChange={({ value }) => this.setState({ seconds: value })}
            />
          </ListItemMain>
        </MainContentFrame>
      </FullbleedContainer>
    );
  }
}

interface DelayPageProps {
  params: { ruleId: string };
}

/** How long a rule waits between its trigger and the look at its conditions. */
class DelayPage extends TimerPage<DelayPageProps> {
  protected readonly name = 'delayTime';
  protected readonly texts = { title: 'AddDelay', description: 'AddDelayDescription' } as const;

  /**
   * Looked up anew on each use, so range and lock follow the scenario that the state holds at that
   * moment.
   */
  get #rule() {
    return this.state.scenario.getRule(this.props.params.ruleId);
  }

  protected override get range(): SliderRange {
    return this.#rule?.delayRange ?? defaultRange;
  }
  /**
   * Locks the slider and the save button together.
   */
  protected override get isReadOnly(): boolean {
    return Boolean(this.#rule?.delayReadOnly);
  }

  /**
   * Finds the rule through its argument and not through #rule: the base constructor calls this
   * before private members exist on the instance, and touching #rule then would throw. A rule
   * without a delay starts at 0, which the slider shows as OFF.
   */
  protected read(scenario: Scenario): number {
    return scenario.getRule(this.props.params.ruleId)?.delayTime ?? 0;
  }

  /**
   * Changes the rule inside the scenario and then hands over the whole scenario. The rule must
   * exist here, unlike in the getters, which fall back to defaults.
   */
  protected write(seconds: number): void {
    this.#rule!.delayTime = seconds;
    currentScenarioActions.updateScenario(this.state.scenario);
  }
}

/** How long the scenario rests after a run. */
class FreezeTimePage extends TimerPage<{}> {
  protected readonly name = 'freezeTime';
  protected readonly texts = { title: 'AddFreeze', description: 'AddFreezeDescription' } as const;

  protected read({ freezeTime }: Scenario): number {
    return freezeTime;
  }
  /**
   * Goes through an action of its own; the scenario in the state is not touched here.
   */
  protected write(seconds: number): void {
    currentScenarioActions.setFreezeTime(seconds);
  }
}

export const AddDelayPage = withRule(DelayPage);
export const AddFreezeTimePage = withScenario(FreezeTimePage);
