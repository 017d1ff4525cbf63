/*
 * Orders or ends the monthly e-mail with the home's energy data, and sends that data once on
 * request. The list of subscription names is worked out anew from the cached devices at each call;
 * it decides what is ordered, what is sent and whether the button for a single e-mail is there.
 * The settings page reads and sets the monthly order through the functions, while the component
 * handles the single e-mail and its dialogs alone.
 */
import { uniq } from 'es-toolkit';
import { retryOnce } from '../../data/domain/askAgain.ts';
import { assure } from '../../data/domain/assure.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import {
  createSubscription,
  deleteSubscription,
  extractOnetimeData,
  retrieveSubscription,
} from '../../data/transport/dataOperations.ts';
import { log } from '../../log/log.ts';
import { getDefaultReportForDevice } from '../../plugins/deviceReports.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { BlockingModal } from '../../ui/dialogs/blockingModal.tsx';
import { TextDialog } from '../../ui/dialogs/textDialog.tsx';
import { ActionListItem } from '../../ui/lists/listItems.tsx';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import { SuccessTick } from '../../ui/pages/progress.tsx';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';

/** What the meters of this home count. */
export const energySubscriptions = (): string[] =>
  uniq(
    entityCache.devices
      .getAll()
      .map((device) => getDefaultReportForDevice(device)?.DataSource?.SubscriptionName)
      .filter((name) => name !== undefined),
  );

/**
 * Kept in lower case, because the types from the server are lowered before they are compared with
 * it.
 */
const kind = 'utility';

/**
 * A missing list counts as no order, and 'Utility' from the server matches as well as 'utility'.
 */
const hasMonthlyMail = (subscriptions: readonly { type: string }[] = []): boolean =>
  subscriptions.some(({ type }) => type.toLowerCase() === kind);

export const getMonthlyMail = async (): Promise<boolean> => hasMonthlyMail(await retrieveSubscription());

/**
 * Gives `assure` the request together with a way to check it: for false, `isIn` holds as soon as
 * the list read back has no such subscription.
 */
export const setMonthlyMail = (isOn: boolean) =>
  assure({
    // The request is already under way when `retryOnce` gets its promise. Ordering needs the
    // names, ending only the kind.
    send: () => retryOnce(isOn ? createSubscription(kind, energySubscriptions()) : deleteSubscription(kind)),
    read: retrieveSubscription,
    isIn: (subscriptions) => hasMonthlyMail(subscriptions) === isOn,
  });

/** Sends the energy data by e-mail, once. */
export class EnergyMail extends PromiseTrackingPage<{}, { mail?: 'sending' | 'sent' | 'failed' }> {
  /** One after the other: the server puts a whole history together for each. */
  #send = async () => {
    // Also replaces an earlier 'failed', so the banner disappears as soon as the user tries again.
    this.setState({ mail: 'sending' });
    try {
      // A failure ends the loop. With Power and Water, a refusal of Power means that Water is not
      // asked for, and the next click starts again at Power.
      for (const name of energySubscriptions())
        await this.whileHere(extractOnetimeData(kind, name.toLowerCase()));
      this.setState({ mail: 'sent' });
    } catch (error) {
      log.error('extractOnetimeData error', error);
      this.setState({ mail: 'failed' });
    }
  };

  override render() {
    const { mail } = this.state;
    // Without a value the component is idle: no banner, no dialog.
    const forget = () => this.setState({ mail: undefined });
    if (energySubscriptions().length === 0) return null;
    return (
      <>
        <ActionListItem
          title={coreLocalise('SettingsEnergyDataText')}
          buttonText={coreLocalise('SettingsSendDataMail')}
          onClick={() => void this.#send()}
        />
        {mail === 'failed' && <ErrorBanner text={coreLocalise('AccountErrorTag')} />}
        <BlockingModal
          show={mail === 'sending'}
          title={coreLocalise('SettingsSendingEmailTitle')}
          description={coreLocalise('SettingsSendingEmailBody')}
        />
        <TextDialog
          show={mail === 'sent'}
          onHide={forget}
          picture={<SuccessTick />}
          title={coreLocalise('SettingsEmailSentTitle')}
          text={<p>{coreLocalise('SettingsEmailSentBody')}</p>}
        >
          <Button onClick={forget}>{coreLocalise('OkTag')}</Button>
        </TextDialog>
      </>
    );
  }
}
