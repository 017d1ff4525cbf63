/*
 * Lets the user name a room, saves it, and passes its id to the callback of the choice that opened
 * the page. That choice is found in `SelectionComponentStore` under `componentName`; without it
 * the page draws nothing and goes back. A save first checks the name, then sends the room, and
 * calls the opener only after success. A used name and a failed save both leave the page open with
 * a message and the typed name.
 */
import type { TextTag } from '../config/laterTexts.ts';
import { addLocation } from '../data/domain/deviceLocationHelpers.ts';
import { isLocationNameUnique } from '../data/domain/locationHelpers.ts';
import { log } from '../log/log.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { newId } from '../text/uniqueId.ts';
import { SelectionComponentStore } from '../ui/choices/selectionComponentStore.ts';
import { InputField } from '../ui/fields/inputField.tsx';
import { InputForm } from '../ui/fields/inputForm.tsx';
import { ListItemInfo } from '../ui/lists/listItems.tsx';
import { Header } from '../ui/pages/header.tsx';
import { FullbleedContainer, MainContentFrame } from '../ui/pages/pageElements.tsx';
import { PromiseTrackingPage } from '../ui/pages/promiseTrackingPage.ts';

interface AddUserLocationPageProps {
  /**
   * `locationTypeId` serves twice: as the type of the new room and, localised, as the name first
   * proposed.
   */
  params: { locationTypeId?: string; componentName?: string; backPageTitle?: string };
}

interface State {
  name: string;
  /**
   * Holds either a used name or a failed save; typing clears it, as does the next save that gets
   * past the name check.
   */
  error?: TextTag;
  pending: boolean;
}

/** Makes a room and hands it to the choice that has opened this page. */
export class AddUserLocationPage extends PromiseTrackingPage<AddUserLocationPageProps, State> {
  /** The same for all tries: one that seems to have failed may have made the room. */
  readonly #id = newId();
  /**
   * Looked up once, when the page is built, so later changes of the store's entries do not change
   * who gets the room.
   */
  readonly #entry = SelectionComponentStore.get(this.props.params.componentName ?? '');

  constructor(props: AddUserLocationPageProps) {
    super(props);
    this.state = { name: coreLocalise(props.params.locationTypeId), pending: false };
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Not done in the constructor, since going back belongs to a page that is mounted; until then
    // `render` gives `null`.
    if (!this.#entry) this.goBack();
  }

  #onType = ({ value }: { value: string }) => this.setState({ name: value, error: undefined });

  #save = async () => {
    const { name } = this.state;
    // The page's own id goes along so that a room made by a try that seemed to fail does not count
    // as a duplicate of itself.
    if (!isLocationNameUnique(name, this.#id)) {
      this.setState({ error: 'DuplicateLocationName' });
      return;
    }
    this.setState({ pending: true, error: undefined });
    try {
      // Requested once; both helpers below get this same promise.
      const adding = addLocation({ id: this.#id, name, type: this.props.params.locationTypeId! });
      this.tellIfLeft(adding);
      await this.whileHere(adding);
      // `#entry` is surely there: without it `render` draws no form, so no save can start. The
      // callback itself is optional.
      this.#entry!.selectedCallback?.(undefined, this.#id, -2, true);
      this.setState({ pending: false });
    } catch (error: any) {
      log.error('addLocation error', error);
      // The name stays in the state, and the next try sends it with the same `#id`.
      this.setState({ pending: false, error: 'ErrorWhenSavingLocation' });
    }
  };

  override render() {
    const entry = this.#entry;
    if (!entry) return null;
    const { name, error, pending } = this.state;
    // Also closed while saving, so that neither the button nor the form starts a second save
    // beside the first.
    const isClosed = !name.trim() || pending;
    const save = () => void this.#save();
    return (
      <InputForm
        noButton
        disabled={isClosed}
        pending={pending}
        pendingTag="SavingChangesPendingModal"
        onSave={save}
      >
        <FullbleedContainer buttonText={coreLocalise('OkTag')} buttonDisabled={isClosed} onButtonClick={save}>
          <Header
            localisedTitle={coreLocalise(this.props.params.backPageTitle ?? 'selectDeviceLocation')}
            onClick={() => entry.cancelledCallback?.()}
          />
          <MainContentFrame>
            <ListItemInfo>{coreLocalise('AddDeviceUniqueName')}</ListItemInfo>
            <InputField
              labelHtml={coreLocalise('DeviceNameTag')}
              inputValue={name}
              maximumLength={64}
              ignoreLocalization
              hasError={Boolean(error)}
              errorMessage={error && coreLocalise(error)}
              onChange={this.#onType}
            />
          </MainContentFrame>
        </FullbleedContainer>
      </InputForm>
    );
  }
}
