/*
 * Makes the central unit forget its Wi-Fi network and checks that it did. The page's button runs
 * the request through the base class, which tracks its progress and failure. Only after success
 * does it reset the Bluetooth state and open '/wlanSettingsDeleted'; otherwise the user stays here
 * with an error banner.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { cachedShc, createShcAction } from '../../data/domain/actionRecords.ts';
import { assure } from '../../data/domain/assure.ts';
import { btActions } from '../../data/stores/actionSets.ts';
import { fetchDevice, postWriteAction } from '../../data/transport/homeOperations.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { PendingOverlay } from '../../ui/dialogs/pendingOverlay.tsx';
import { Markup } from '../../ui/markup.tsx';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { NetworkSettingsPage } from '../pageShells.tsx';
import { SetupText } from '../setupText.tsx';

/** This action goes without an id, and under one name for all units. Throws while the unit isn't cached. */
export function prepareRequestToForgetActiveWifiNetwork(): object {
  // Taking the id out by name leaves the rest of the action without it. The variable itself isn't
  // used.
  const { id: _id, ...action } = createShcAction('ForgetActiveNetwork', {});
  return { ...action, namespace: staticConfig.generalStatic.PRODUCT_TYPE.CORE };
}

async function forget(): Promise<void> {
  // Throws inside the promise if the unit isn't cached, so the attempt fails before anything is
  // sent.
  const { id } = cachedShc();
  // Made into text once, so whatever is sent is the same action.
  const action = JSON.stringify(prepareRequestToForgetActiveWifiNetwork());
  await assure({
    send: () => postWriteAction(action),
    read: () => fetchDevice(id, true),
    // The proof is the unit as read back, not the answer to the request. A missing unit doesn't
    // count as done; an empty or absent network name does.
    isIn: (unit) => unit && !unit.config.wifiActiveSsid,
  });
}

/** The unit, which has a cable, forgets its Wi-Fi network. */
export class DeleteWlanSettingsPage extends PromiseTrackingPage<
  {},
  { pending: boolean; hasFailed: boolean }
> {
  constructor(props: {}) {
    super(props);
    this.state = { pending: false, hasFailed: false };
  }

  #delete = async () => {
    // A failure ends here, leaving the Bluetooth state as it was.
    if (!(await this.attempt(forget, 'The Wi-Fi network was not forgotten'))) return;
    btActions.reset();
    this.goInto('/wlanSettingsDeleted');
  };

  override render() {
    const { pending, hasFailed } = this.state;
    return (
      <NetworkSettingsPage title={coreLocalise('Settings.DeleteWlanSettings.Title')}>
        <SetupText tag="Settings.DeleteWlanSettings.Line1" />
        <div className="setup_buttons">
          <Button look="negative" onClick={() => void this.#delete()}>
            {coreLocalise('Settings.DeleteWlanSettings.DeleteButtonText')}
          </Button>
        </div>
        {hasFailed && (
          <ErrorBanner text={<Markup as="span" text={coreLocalise('SaveDeviceErrorTitleTag')} />} />
        )}
        <PendingOverlay showOverlay={pending} pendingText="Settings.DeleteWlanSettings.PendingText" />
      </NetworkSettingsPage>
    );
  }
}
