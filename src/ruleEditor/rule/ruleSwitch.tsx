/*
 * Shows whether a stored rule is active and lets the user change that. The position comes from the
 * scenario cache and not from the click, so it moves when the stored record does. A running change
 * only marks the switch as pending.
 */
import { isActive } from '../../data/domain/scenarioDtoHelpers.ts';
import { findScenarioRecord } from '../../data/domain/scenarioLookups.ts';
import { findSwitching, switchScenario } from '../../data/domain/scenarioSwitching.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { SwitchSelectBox } from '../../ui/choices/switchSelectBox.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';

interface State {
  isOn: boolean;
  /** A change is on its way, perhaps since an earlier visit of the page. */
  isPending: boolean;
}

/** Switches a stored rule on and off, and follows the home. */
export class RuleSwitch extends StoreConnectedPage<{ ruleId: string }, State> {
  constructor(props: { ruleId: string }) {
    super(props);
    // The id is taken from the first props, so another rule needs a new instance. A rule that
    // isn't stored counts as off.
    this.connect('scenarios', () => {
      const stored = findScenarioRecord(props.ruleId);
      return { isOn: stored !== undefined && isActive(stored) };
    });
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.#follow(findSwitching(this.props.ruleId));
  }

  /**
   * Serves both a change found at mounting and one just started. Without a promise there is
   * nothing to wait for.
   */
  #follow(switching: Promise<unknown> | undefined): void {
    if (!switching) return;
    this.setState({ isPending: true });
    void this.whileHere(switching).then(() => this.setState({ isPending: false }));
  }

  override render() {
    const { isOn, isPending } = this.state;
    return (
      <SwitchSelectBox
        label={coreLocalise('ScenarioIsActive')}
        value="isActive"
        checked={isOn}
        pending={isPending}
        onChange={({ status }) => this.#follow(switchScenario(this.props.ruleId, status))}
      />
    );
  }
}
