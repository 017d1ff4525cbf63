/*
 * Draws buttons that each delete one kind of data, after a dialog has asked. A table ties the kind
 * to its request, and its keys are also the type that the buttons accept, so a new kind needs an
 * entry there first. A click opens the dialog, its consent sends the request, and a failure brings
 * the dialog back with another text. Success closes it.
 */
import type { TextTag } from '../../config/laterTexts.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import {
  deleteAllMemberPresenceData,
  deleteHomePresenceData,
} from '../../data/transport/accountOperations.ts';
import {
  deleteAllActivitiesData,
  deleteAllHEMData,
  deleteMultipleImages,
} from '../../data/transport/dataOperations.ts';
import { failureOf } from '../../data/transport/failureOf.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { DeleteDeviceModal } from '../../ui/dialogs/deleteDeviceModal.tsx';
import { PendingOverlay } from '../../ui/dialogs/pendingOverlay.tsx';
import { ListItemMain } from '../../ui/lists/listItems.tsx';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';

/**
 * The app holds pictures in these two stores as well, and they would still be there after the
 * server has deleted its own.
 */
function forgetPictures(): void {
  getStore('homeScreenImages').reset();
  getStore('deviceControlImages').reset();
}

/** What can be deleted, each with its request. */
const deletions = {
  general: deleteAllActivitiesData,
  energy: deleteAllHEMData,
  // The stores are emptied only after the request has succeeded; when it fails, the pictures stay
  // as they are.
  image: () => deleteMultipleImages().then(forgetPictures),
  member: deleteAllMemberPresenceData,
  members: deleteHomePresenceData,
};

/** The answer may be all that was lost: to delete once more does no harm, and tells. */
async function deleteData(data: keyof typeof deletions): Promise<void> {
  try {
    await deletions[data]();
  } catch (error) {
    // Any other failure goes straight to the caller. The second request is not guarded, so there
    // are at most two, and a failure of the last one reaches the user.
    if (failureOf(error) !== 'unheard') throw error;
    await deletions[data]();
  }
}

interface DeleteDataButtonProps {
  data: keyof typeof deletions;
  text: TextTag;
  /** For a screen reader, where the text alone doesn't say what is deleted. */
  name?: string;
}

interface State {
  /**
   * Stays true while the request runs, although the dialog is hidden meanwhile; that is how the
   * dialog returns after a failure.
   */
  isAsking: boolean;
  pending: boolean;
  hasFailed: boolean;
}

/** Asks before it deletes, and again when that has failed. */
export class DeleteDataButton extends PromiseTrackingPage<DeleteDataButtonProps, State> {
  override state: State = { isAsking: false, pending: false, hasFailed: false };

  /**
   * Both flags are cleared together on success. Clearing `pending` alone would show the dialog
   * again for a deletion that is done.
   */
  #delete = async () => {
    const { data } = this.props;
    if (await this.attempt(() => deleteData(data), `The ${data} data were not deleted`)) {
      this.setState({ pending: false, isAsking: false });
    }
  };

  override render() {
    const { text, name } = this.props;
    const { isAsking, pending, hasFailed } = this.state;
    // The dialog and the overlay take turns: asking with `pending` false shows the dialog, asking
    // with `pending` true the overlay. Opening by the button clears an old failure, so the dialog
    // starts with the question and not with the error text.
    return (
      <>
        <Button
          look="negative"
          aria-label={name}
          onClick={() => this.setState({ isAsking: true, hasFailed: false })}
        >
          {coreLocalise(text)}
        </Button>
        <DeleteDeviceModal
          show={isAsking && !pending}
          customText={{
            title: coreLocalise('SettingsDeleteTitle'),
            body: coreLocalise(hasFailed ? 'AccountErrorTag' : 'SettingsDeleteMessage'),
            proceed: coreLocalise('SettingsDeleteData'),
            cancel: coreLocalise('CancelTag'),
          }}
          onDelete={() => void this.#delete()}
          onCancel={() => this.setState({ isAsking: false })}
        />
        <PendingOverlay showOverlay={pending} />
      </>
    );
  }
}

/** What is deleted stands above the button, and in its name. */
export function DataDeletion({ data, tag }: { data: keyof typeof deletions; tag: TextTag }) {
  // The visible text is the same for each kind, so the name for a screen reader joins it with this
  // title.
  const title = coreLocalise(tag);
  return (
    <ListItemMain title={title}>
      <DeleteDataButton
        data={data}
        text="SettingsDeleteData"
        name={`${coreLocalise('SettingsDeleteData')}: ${title}`}
      />
    </ListItemMain>
  );
}
