/*
 * Shows one room's name and type for editing, and lets the user delete the room. The edits live in
 * a tracker outside the component, because choosing a type leads to another page and the form is
 * gone meanwhile. The locations store feeds the stored name and type into that tracker, and render
 * reads the current values back out of it. Saving sends the edits through the record update, then
 * renames the climate control if the name differs. Both saving and deleting end in the same
 * clean-up, which also goes back a page.
 */
import type { TextTag } from '../../config/laterTexts.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import { changeRecord } from '../../data/domain/changeRecord.ts';
import { removeLocation, getDevicesForLocation } from '../../data/domain/deviceLocationHelpers.ts';
import { getLocationName } from '../../data/domain/locationHelpers.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { renameClimateControl } from '../../devices/climateControlNames.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import type { Location } from '../../records/records.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { SelectionComponentStore } from '../../ui/choices/selectionComponentStore.ts';
import { DeleteDeviceModal } from '../../ui/dialogs/deleteDeviceModal.tsx';
import { LeaveButton } from '../../ui/dialogs/leaveButton.tsx';
import { Modal, warningLook } from '../../ui/dialogs/modal.tsx';
import { InputField } from '../../ui/fields/inputField.tsx';
import { InputForm } from '../../ui/fields/inputForm.tsx';
import { ListItemInfo } from '../../ui/lists/listItems.tsx';
import { SectionHeaderSmall } from '../../ui/lists/sectionHeaders.tsx';
import { ChangeTracker } from '../../ui/pages/changeTracker.ts';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import { Header } from '../../ui/pages/header.tsx';
import { MainContentFrame, PageHeader } from '../../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { LocationTypeSelector } from './locationTypeSelector.tsx';

interface EditLocationPageProps {
  params: { locationId?: string };
}

interface State {
  /**
   * Undefined when the store holds no room with this id; render then shows nothing.
   */
  location?: Location;
  /**
   * One field for both dialogs, so at most one of them is open; undefined closes both.
   */
  dialog?: 'delete' | 'inUse';
  pending: boolean;
  hasFailed: boolean;
}

const { max64CharacterLimitation } = staticConfig.generalStatic;
/**
 * Key of the pending type selection. The selector gets it and the clean-up deletes by it, so all
 * these places must use the same one.
 */
const choice = 'DeviceLocationType';

/** The type is chosen on a page of its own. */
const tracker = new ChangeTracker({ name: '', type: '' });

/** Tag of what is wrong with the new name of a room. */
function findNameError(ownId: string): TextTag | undefined {
  // An untouched name is not judged, so a room that already shares its name with another can still
  // get a new type.
  if (!tracker.isChanged('name')) return undefined;
  const name = tracker.getCurrent('name');
  if (!name.trim()) return 'EmptyFieldError';
  // The room itself is left out, otherwise changing only the case of its own name, say from "bath"
  // to "Bath", would count as a duplicate. Both sides are trimmed and lower-cased below: " Kitchen
  // " collides with "kitchen".
  const others = Object.values(getStore('locations').state.locations).filter(({ id }) => id !== ownId);
  return others.some(({ config }) => config?.name?.trim().toLowerCase() === name.trim().toLowerCase())
    ? 'LocationNameError'
    : undefined;
}

/**
 * Needs the name from before the update, which the finished record no longer has, so the callback
 * picks it up on the way.
 */
async function saveRoom(id: string, edits: Location['config']): Promise<void> {
  let formerName: string | undefined;
  const room = await changeRecord('location', id, (copy) => {
    // Later it is called for what is stored by then.
    formerName ??= copy.config?.name;
    // Only the edited fields are overwritten: edits with just a type keep the stored name.
    copy.config = { ...copy.config, ...edits };
  });
  // A change of type alone leaves both names equal, and the climate control is not touched.
  if (room.config.name !== formerName) await renameClimateControl(room, formerName);
}

/** Name and type of one room, and the way to remove it. */
export class EditLocationPage extends StoreConnectedPage<EditLocationPageProps, State> {
  /** What happens to the room from now on is no news. */
  #isDone = false;

  constructor(props: EditLocationPageProps) {
    super(props);
    const { locationId = '' } = props.params;
    this.state = { pending: false, hasFailed: false };
    if (tracker.claim(locationId)) SelectionComponentStore.deleteComponent(choice);
    this.connect('locations', ({ locations }) => {
      const location = locations[locationId];
      if (location) {
        // Missing fields become empty strings, the same blank values the tracker starts with.
        const { name = '', type = '' } = location.config ?? {};
        tracker.setStored({ name, type });
      }
      return { location };
    });
    // No state comes from here; render asks for the number of devices itself, and this connection
    // ties the page to the store they are in.
    this.connect('devices', () => ({}));
    // Somebody else has removed it.
    this.follow(
      () => !this.state.location && !this.#isDone,
      (isGone) => isGone && this.defer(() => NavigationHistoryCache.giveWayTo('/myLocationsSettings'), 0),
    );
  }

  #leave = () => {
    // Set before anything else, so the watcher in the constructor does not navigate as well while
    // this method is already going back.
    this.#isDone = true;
    SelectionComponentStore.deleteComponent(choice);
    // The tracker is not part of the component, so discarded edits would outlive the page without
    // this.
    tracker.resetAll();
    this.goBack();
  };

  #onType = ({ value }: { value: string }) => {
    tracker.setChange('name', value);
    // The tracker is no React state, so the new text and its error show only after a forced
    // render.
    this.forceUpdate();
  };

  /**
   * Expects a loaded room; render makes sure of it by returning early without one.
   */
  #canSave = (): boolean => tracker.hasChanges && !findNameError(this.state.location!.id);

  #save = async () => {
    // The question whether to save comes for each change.
    if (!this.#canSave()) return;
    // Taken before the request, so a store update in the meantime cannot change which room is
    // written.
    const { id } = this.state.location!;
    const save = () => tracker.send((edits) => saveRoom(id, edits));
    if (await this.attempt(save, 'The room was not changed')) this.#leave();
  };

  #delete = async () => {
    const location = this.state.location!;
    // Comes before the request, because the room can vanish from the store while the removal is
    // still running, and that must not look like somebody else's doing. A failed removal takes it
    // back.
    this.#isDone = true;
    this.setState({ dialog: undefined });
    if (await this.attempt(() => removeLocation(location), 'The room was not deleted')) this.#leave();
    else this.#isDone = false;
  };

  #askForDeletion = () => {
    // A single device is enough to refuse; the question whether to delete comes only at zero.
    const isInUse = getDevicesForLocation(this.state.location).length > 0;
    this.setState({ dialog: isInUse ? 'inUse' : 'delete' });
  };

  #dialogs() {
    const { dialog } = this.state;
    const close = () => this.setState({ dialog: undefined });
    return (
      <>
        <DeleteDeviceModal
          show={dialog === 'delete'}
          customText={{
            title: coreLocalise('LocationDeleteConfirmTitleTag'),
            body: coreLocalise('LocationDeleteConfirmBodyTag'),
          }}
          onDelete={() => void this.#delete()}
          onCancel={close}
        />
        <Modal
          show={dialog === 'inUse'}
          modalType="oneButton"
          modalTitle={coreLocalise('DeletionErrorTag')}
          messageBody={coreLocalise('DeletionErrorBodyText')}
          {...warningLook}
          oneButtonType="button_square positive secondary"
          actionMessage={coreLocalise('OkTag')}
          triggerActions={close}
          closeModal={close}
        />
      </>
    );
  }

  override render() {
    const { location, pending, hasFailed } = this.state;
    if (!location) return null;
    // Worked out anew on each render from tracker and store, so the error can also appear when
    // another room takes the typed name.
    const nameError = findNameError(location.id);
    const save = () => void this.#save();
    return (
      <InputForm
        saveText={coreLocalise('SaveChangesButtonCaption')}
        deleteText={coreLocalise('DeleteLocationButtonTag')}
        disabled={!this.#canSave()}
        pending={pending}
        pendingTag="SavingChangesPendingModal"
        onSave={save}
        onDelete={this.#askForDeletion}
      >
        <PageHeader title={getLocationName(location) || coreLocalise('NoLocationSet')}>
          <LeaveButton
            alt="SvgAlt_ButtonClose"
            isUnsaved={tracker.hasChanges}
            pending={pending}
            onSave={save}
            onLeave={this.#leave}
          />
        </PageHeader>
        <MainContentFrame>
          <InputField
            labelHtml={coreLocalise('LocationNameTag')}
            inputValue={tracker.getCurrent('name')}
            maximumLength={max64CharacterLimitation}
            ignoreLocalization
            doNotPropagateChange
            hasError={Boolean(nameError)}
            errorMessage={nameError && coreLocalise(nameError)}
            onChange={this.#onType}
          />
          <LocationTypeSelector
            componentName={choice}
            type={tracker.getCurrent('type')}
            onChosen={(type) => tracker.setChange('type', type)}
          />
          <ListItemInfo>
            {coreLocalise('NumberOfDevicesAttchedTag')} {getDevicesForLocation(location, true).length}
          </ListItemInfo>
          {hasFailed && <ErrorBanner text={coreLocalise('AccountErrorTag')} />}
        </MainContentFrame>
        {this.#dialogs()}
      </InputForm>
    );
  }
}

/** A type by its name. */
export const EditLocationTypePage = ({ params }: { params: { locationType?: string } }) => (
  <>
    <Header
      localisedTitle={coreLocalise('LocationType')}
      onClick={() => NavigationHistoryCache.goTo('/editLocation')}
    />
    <MainContentFrame>
      <SectionHeaderSmall>{params.locationType}</SectionHeaderSmall>
    </MainContentFrame>
  </>
);
