/*
 * Shows a switch for each kind of push message and stores the whole choice at the platform
 * whenever one of them moves. A click changes the state first and sends afterwards; a failure puts
 * the earlier choice back and shows why. Without the push capability the page draws nothing and
 * returns to the general settings.
 */
import type { TextTag } from '../config/laterTexts.ts';
import { platformAdapter } from '../signIn/platformAdapter.ts';
import { getFilters, getNotifications, type PushCategory } from '../signIn/pushNotificationFilters.ts';
import { NoPushToken } from '../signIn/pushSubscriptions.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { SwitchSelectBox } from '../ui/choices/switchSelectBox.tsx';
import { PendingOverlay } from '../ui/dialogs/pendingOverlay.tsx';
import { ErrorBanner } from '../ui/pages/errorBanner.tsx';
import { Header } from '../ui/pages/header.tsx';
import { MainContentFrame } from '../ui/pages/pageElements.tsx';
import { PromiseTrackingPage } from '../ui/pages/promiseTrackingPage.ts';

interface State {
  /**
   * May hold more than the offered kinds; those are sent along unchanged when a switch moves.
   */
  categories: PushCategory[];
  pending: boolean;
  hasFailed: boolean;
  /**
   * Chosen before `attempt` learns of the failure. It is not cleared later, so the banner also
   * depends on `hasFailed`.
   */
  failure?: TextTag;
}

const offered = [
  { id: 'Scenarios', title: 'PushNotificationScenariosTag', text: 'PushNotificationScenariosBody' },
  { id: 'DeviceLowBattery', title: 'BatteryWarningTag', text: 'BatteryWarningBody' },
  { id: 'DeviceUnreachable', title: 'ConnectionIssuesTag', text: 'ConnectionIssuesBody' },
] as const;

/** Which messages the phone shows while the app is closed. */
export class PushNotificationsPage extends PromiseTrackingPage<{}, State> {
  /** Not on every platform. */
  readonly #push = (platformAdapter.capabilities as Partial<typeof platformAdapter.capabilities>)
    .pushNotifications;

  constructor(props: {}) {
    super(props);
    this.state = { categories: getNotifications(), pending: false, hasFailed: false };
    // Fields are set right after `super`, so both `#push` and `#leave` exist by now.
    if (!this.#push) this.#leave();
  }

  #leave = () => this.goBackTo('/generalSettings');

  #switch = async ({ value: id, status }: { value: string; status: boolean }) => {
    // Kept for the way back, because the state is overwritten before the answer is known.
    const before = this.state.categories;
    // Replaces the entry with this id and moves it to the end. Scenarios on and DeviceLowBattery
    // on, with the second switched off, gives Scenarios on and DeviceLowBattery off.
    const categories = [...before.filter((category) => category.id !== id), { id, status }];
    this.setState({ categories });
    // Once everything is off, the phone is unregistered instead of being registered without any
    // filter.
    const isAnyOn = categories.some((category) => category.status);
    // The switches are drawn only where `#push` exists, so it is there in this handler. Both
    // functions are called without their object and must not rely on `this`.
    const { register, unregister } = this.#push!;
    const store = async () => {
      try {
        await (isAnyOn ? register(getFilters(categories).filters) : unregister());
      } catch (error) {
        const isNotAllowed = error instanceof NoPushToken;
        // The user can do something about missing permission, so that case has its own text.
        this.setState({ failure: isNotAllowed ? 'NotificationsNotAllowedTag' : 'AccountErrorTag' });
        // Thrown on, so that `attempt` sees the failure; swallowed here, it would count as success
        // and the switch would keep a choice that was not stored.
        throw error;
      }
    };
    if (await this.attempt(store, 'The choice of notifications could not be stored'))
      this.setState({ pending: false });
    else this.setState({ categories: before });
  };

  override render() {
    if (!this.#push) return null;
    const { categories, pending, hasFailed, failure } = this.state;
    return (
      <>
        <Header localisedTitle={coreLocalise('SettingsPushNotificationsHeader')} onClick={this.#leave} />
        <MainContentFrame>
          {offered.map(({ id, title, text }) => (
            <SwitchSelectBox
              key={id}
              value={id}
              label={coreLocalise(title)}
              description={coreLocalise(text)}
              checked={categories.some((category) => category.id === id && category.status)}
              onChange={this.#switch}
            />
          ))}
          {hasFailed && failure && <ErrorBanner text={coreLocalise(failure)} />}
        </MainContentFrame>
        <PendingOverlay showOverlay={pending} pendingText="SavingChangesPendingModal" />
      </>
    );
  }
}
