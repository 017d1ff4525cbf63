/*
 * Asks for a name and adds a state under it, then gives way to the overview of states. Where the
 * id comes from depends on the unit: a classic one proposes it through a discovery, so the page
 * shows a waiting row until a proposal is heard; for others the page makes the id itself and shows
 * the form at once. Saving sends the record and waits for the unit's word at the same time. When
 * it fails, the form returns with the name still in it.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { isShcClassic } from '../data/domain/currentShc.ts';
import { addDevice } from '../data/domain/deviceOperations.ts';
import { waitForDeviceState } from '../data/domain/eventWaiters.ts';
import {
  createVariableActuator,
  generateValidDeviceId,
  isVariableActuatorIdUnique,
} from '../data/domain/variableActuators.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { deviceDetectionActions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import type { Device } from '../records/records.ts';
import { WizardCancelHeader } from '../ruleEditor/wizardCancelHeader.tsx';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { InputField } from '../ui/fields/inputField.tsx';
import { InputForm } from '../ui/fields/inputForm.tsx';
import { ErrorBanner } from '../ui/pages/errorBanner.tsx';
import { FullbleedContainer, MainContentFrame, MainContentWithSides } from '../ui/pages/pageElements.tsx';
import { InlinePendingAnimation } from '../ui/pages/progress.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';

interface State {
  name: string;
  pending: boolean;
  /** Classic units hand out new states themselves, by a discovery. */
  waitForDeviceToBeFound: boolean;
  /**
   * Starts as false and is only read here, like `pending`; the saving itself runs through the
   * inherited `attempt`.
   */
  hasFailed: boolean;
}

const {
  ADD_VARIABLE_ACTUATOR_DEVICE_UID,
  ADD_VARIABLE_ACTUATOR_PRODUCT_ID,
  max64CharacterLimitation,
  PRODUCT_TYPE,
} = staticConfig.generalStatic;

/** An entry may be taken already: the end of another discovery, or another phone, was faster. */
const findProposedState = (): Device | undefined =>
  getStore('detectedDevices')
    .getFilteredDevices(ADD_VARIABLE_ACTUATOR_PRODUCT_ID)
    .map(({ data }) => data)
    .find(({ id }) => !entityCache.devices.has(id));

/** The unit may take the record, and refuse the state. */
async function waitUntilReady({ id }: Device): Promise<void> {
  // A wait that fails gives `undefined` and counts as ready: whether the record was taken is for
  // `addDevice` to tell. Only an event that names the refusal makes the save fail.
  const event = await waitForDeviceState(id).catch(() => undefined);
  if (event?.properties?.deviceInclusionState === 'InclusionFailed') {
    throw new Error('The central unit has refused the state');
  }
}

/**
 * The wait stands first, so that it is set up before the request goes out and a quick event is not
 * missed. `Promise.all` rejects at the first failure: a rejected `addDevice` ends the try even if
 * no event ever comes.
 */
const add = (device: Device) => Promise.all([waitUntilReady(device), addDevice(device)]);

/** A new state, by its name. */
export class AddStatePage extends StoreConnectedPage<object, State> {
  /** The same for all tries: one that seems to have failed may have made the state. */
  readonly #newId = generateValidDeviceId(isVariableActuatorIdUnique);

  constructor(props: object) {
    super(props);
    // With a classic unit there is no id yet, so the form stays hidden until `#reactOnStoreAction`
    // hears of a proposal.
    this.state = { name: '', pending: false, waitForDeviceToBeFound: isShcClassic(), hasFailed: false };
    if (isShcClassic()) {
      this.observe('detectedDevices', ({ originator, data }) => this.#reactOnStoreAction(originator, data));
    }
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Again after a rest: what the unit proposed meanwhile went unheard.
    if (!this.state.waitForDeviceToBeFound) return;
    deviceDetectionActions.resetInclusion(true);
    this.#discover();
  }

  /**
   * Runs at mounting and again from `#saveState` when no proposal is free. The flag hides the form
   * in the second case; `name` is left alone, so the user need not type it again.
   */
  #discover(): void {
    this.setState({ waitForDeviceToBeFound: true });
    deviceDetectionActions.startDeviceDiscovery(ADD_VARIABLE_ACTUATOR_DEVICE_UID);
  }

  /**
   * Only lifts the wait. The proposal is not kept here, because it may be taken before the user
   * saves; `#getDeviceId` looks for a free one at that moment.
   */
  #reactOnStoreAction(originator?: string, data?: any): void {
    if (originator !== 'deviceDetected' || data?.data?.product !== PRODUCT_TYPE.VARIABLE_ACTUATOR) return;
    this.setState({ waitForDeviceToBeFound: false });
  }

  /**
   * May be `undefined` with a classic unit, when each proposal in the store is already a known
   * device.
   */
  #getDeviceId(): string | undefined {
    return isShcClassic() ? findProposedState()?.id : this.#newId;
  }

  #saveState = async (): Promise<void> => {
    // Fixed before the try starts, so that a proposal arriving during the save cannot change the
    // id.
    const id = this.#getDeviceId();
    if (!id) return this.#discover();
    const save = () => add(createVariableActuator(id, this.state.name));
    // On failure the page stays and the discovery is not ended, so the user can save again.
    if (!(await this.attempt(save, 'The state was not added'))) return;
    // Only classic units had a discovery started.
    if (isShcClassic()) deviceDetectionActions.endDeviceDiscovery();
    NavigationHistoryCache.giveWayTo('/statesOverview');
  };

  #form() {
    const { name, hasFailed } = this.state;
    const isNameless = !name.trim();
    // Shared by the form and the button, which are both disabled while the name is blank.
    const save = () => void this.#saveState();
    return (
      <InputForm noButton disabled={isNameless} onSave={save}>
        <FullbleedContainer
          buttonText={coreLocalise('SaveButtonTag')}
          buttonDisabled={isNameless}
          onButtonClick={save}
        >
          {this.#header()}
          <MainContentFrame>
            <InputField
              labelHtml={coreLocalise('StatesStateName')}
              inputValue={name}
              maximumLength={max64CharacterLimitation}
              ignoreLocalization
              onChange={({ value }) => this.setState({ name: value })}
            />
            {hasFailed && <ErrorBanner text={coreLocalise('AccountErrorTag')} />}
          </MainContentFrame>
        </FullbleedContainer>
      </InputForm>
    );
  }

  #header() {
    return <WizardCancelHeader title={coreLocalise('StatesCreateAState')} redirectLink={this.getBackUrl()} />;
  }

  override render() {
    const { pending, waitForDeviceToBeFound } = this.state;
    // The form is gone while a save runs, so a second one cannot be started from it. If both flags
    // are set, the text for the running save wins.
    if (!pending && !waitForDeviceToBeFound) return this.#form();
    return (
      <>
        {this.#header()}
        <MainContentFrame>
          <div className="list_item" role="status">
            <MainContentWithSides side={<InlinePendingAnimation />}>
              {coreLocalise(pending ? 'PendingTextTag' : 'AddStateIsNotReady')}
            </MainContentWithSides>
          </div>
        </MainContentFrame>
      </>
    );
  }
}
