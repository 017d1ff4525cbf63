/*
 * Draws the unlock and the lock button of one door and takes a press through to its plug-in. Lock
 * goes out at once through `#turn`; unlock opens the `confirm` dialog, which leads on to `#turn`
 * or, with a PIN, to the pad and `#submitPin`. Both ways meet in `#order`, which calls the plug-in
 * and asks for fresh reports afterwards. `state.dialog` holds at most one dialog, `state.active`
 * the mark of each button. A failure without a PIN becomes a take-over; one with a PIN is answered
 * in the dialogs.
 */
import { Fragment, type ReactNode } from 'react';
import { staticConfig } from '../config/staticConfig.ts';
import { getConfigByName } from '../data/domain/capabilityConfigLookups.ts';
import { getCustomNameOf } from '../data/domain/deviceHelpers.ts';
import { getLocalisationByDeviceId } from '../data/domain/deviceMetadataHelpers.ts';
import { callPluginForPromise, isFailedOrder } from '../data/domain/pluginCalls.ts';
import { dayjs } from '../data/domain/time.ts';
import { askForReport } from '../data/homeStores/capabilityState.ts';
import { callToTurn } from '../data/homeStores/doorOrders.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions } from '../data/stores/actionSets.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { failureOf } from '../data/transport/failureOf.ts';
import { timeout, type Timer } from '../data/transport/promiseUtils.ts';
import type { SupportedDevice } from '../records/pluginRecord.ts';
import type { Device } from '../records/records.ts';
import { getIdFromLinkPath } from '../text/linkHelpers.ts';
import { coreLocalise, metadataLocalise } from '../text/localisationHelpers.ts';
import { fillByPosition } from '../text/placeholders.ts';
import { Button } from '../ui/button.tsx';
import { classes } from '../ui/classes.ts';
import { KitModal } from '../ui/dialogs/kitModal.tsx';
import { TextDialog } from '../ui/dialogs/textDialog.tsx';
import { Markup } from '../ui/markup.tsx';
import { PromiseTrackingPage } from '../ui/pages/promiseTrackingPage.ts';
import { SvgIcon } from '../ui/svgIcon.tsx';
import { type PinError, PinPad } from './pinPad.tsx';
import './summaryControls.css';

export interface LockSummaryControlProps {
  device: Device;
  disabled: boolean;
  statesLoaded: boolean;
}

type LockButton = 'unlock' | 'lock';

/** An object, so that an answer can tell whether its own dialog is still open. */
interface Dialog {
  name: 'confirm' | 'pin' | 'lockedOut';
  error?: PinError;
}

interface State {
  /**
   * A missing entry counts as not active, so the marks start as an empty object.
   */
  active: { [B in LockButton]?: boolean };
  dialog?: Dialog;
}

/**
 * Milliseconds for which a button stays marked after its last press.
 */
const activeFor = 3000;

const { System, SHORT_TIMEOUT } = staticConfig.generalStatic;

/** Whole minutes, so many that nobody comes too early; a time without a zone is UTC. */
const minutesUntil = (time: string | undefined): number =>
  Math.max(1, Math.ceil(dayjs.utc(time).diff(dayjs.utc(), 'minute', true)));

/** Wherever the user is by then: they believe that the door is locked. */
function tellFailure(device: Device, button: LockButton, error: unknown): void {
  const notDone = button === 'lock' ? 'DoorNotLockedTag' : 'DoorNotUnlockedTag';
  // An order that went unheard leaves open what the door did, so the title does not claim that it
  // failed and the message asks for a look at the door.
  const isUnheard = failureOf(error) === 'unheard';
  actions.newTakeOver({
    id: `Door ${device.id}`,
    type: 'GenericOverlay',
    iconName: System.OverlayError,
    title: fillByPosition(coreLocalise(isUnheard ? 'DoorSilentTag' : notDone), getCustomNameOf(device)),
    message: coreLocalise(isUnheard ? 'DoorCheckTag' : 'DoorTryAgainTag'),
    buttonTitle: coreLocalise('OkTag'),
  });
}

/** Locks a door at once and unlocks it after a question, with its PIN when it has one. */
export class LockSummaryControl extends PromiseTrackingPage<LockSummaryControlProps, State> {
  override state: State = { active: {} };
  /**
   * One timer for each button, outside the state because no drawing depends on it.
   */
  readonly #ends: { [B in LockButton]?: Timer<any> } = {};

  /**
   * Without a known plug-in this is an empty object, so its methods must be called with `?.`.
   */
  get #locking(): NonNullable<SupportedDevice['Locking']> {
    return entityCache.devicePluginByDeviceId.get(this.props.device.id)?.supportedDevice?.Locking ?? {};
  }

  /**
   * Orders go to the first capability, while reports are asked of all of them.
   */
  get #capabilityId(): string {
    return getIdFromLinkPath(this.props.device.capabilities?.[0]);
  }

  #say(tag: string): string {
    return metadataLocalise(getLocalisationByDeviceId(this.props.device.id), tag);
  }

  #markActive(button: LockButton, isActive = true): void {
    // Merges into the newest state, so that marking one button leaves the other's mark alone.
    const mark = (active: boolean) =>
      this.setState((state) => ({ active: { ...state.active, [button]: active } }));
    // Without this, an older timer would end the new mark too early: after presses at 0 and 2000
    // ms the mark must last until 5000, not 3000.
    this.#ends[button]?.cancel();
    // A timer of the page would end when the page rests, and leave the mark.
    if (isActive) this.#ends[button] = timeout(() => mark(false), activeFor);
    mark(isActive);
  }

  /** The door tells itself when it has obeyed. Rejects with the answer of one that has not. */
  #order(button: LockButton, ...pin: [pin?: string]) {
    // Both are read before the call, so the order keeps to the door that was pressed even if the
    // props change meanwhile.
    const locking = this.#locking;
    const capabilityId = this.#capabilityId;
    const name = button === 'lock' ? 'Lock' : 'Unlock';
    // Taken now and asked later: after a sign-out no reports are requested in the next user's
    // name.
    const isSameUser = Credentials.untilSignOut();
    const askForReports = () => {
      if (!isSameUser()) return;
      // The first one may be the contact of the door: that tells nothing of the bolt.
      for (const link of this.props.device.capabilities ?? []) void askForReport(getIdFromLinkPath(link));
    };
    // Spreading `pin` means that an order without a PIN reaches the plug-in with one argument, not
    // with a second one that is undefined.
    const { outcome, isFollowed } = callToTurn(button, capabilityId, () =>
      locking[name]?.(capabilityId, ...pin),
    );
    // Whatever the answer is: the tile must not say "Locked" beside an open door.
    return { outcome: outcome.finally(() => setTimeout(askForReports, SHORT_TIMEOUT)), isFollowed };
  }

  /** Without a PIN. */
  async #turn(button: LockButton): Promise<void> {
    // Kept from before the wait, so that a failure names the door that was pressed.
    const { device } = this.props;
    const isSameUser = Credentials.untilSignOut();
    // The mark shows before the door has answered and is taken back if the order fails.
    this.#markActive(button);
    const { outcome, isFollowed } = this.#order(button);
    try {
      await outcome;
    } catch (error) {
      // A failure stays silent once the user has signed out or `isFollowed` holds: it would no
      // longer speak of what this user last wanted.
      if (!isSameUser() || isFollowed()) return;
      this.#markActive(button, false);
      tellFailure(device, button, error);
    }
  }

  #close = () => this.setState({ dialog: undefined });

  #confirm = () => {
    // With a PIN, the pad replaces the question and nothing is sent yet; otherwise this answer is
    // enough to unlock.
    if (getConfigByName(this.props.device.id, 'hasPin')) {
      this.setState({ dialog: { name: 'pin' } });
      return;
    }
    this.#close();
    void this.#turn('unlock');
  };

  /** Rejects when the door did not take the PIN. */
  async #unlock(pin: string): Promise<void> {
    const locking = this.#locking;
    try {
      await this.#order('unlock', pin).outcome;
    } catch (answer: any) {
      // Only an order that the door refused is worth asking about; other errors pass on unchanged.
      if (!isFailedOrder(answer)) throw answer;
      const asked = callPluginForPromise(() => locking.GetPinLockState?.(this.#capabilityId));
      // If the lock state can't be had, `type` stays undefined. The error then can't count as
      // `TooManyAttempts`, and the pad stays open.
      const lockState = await asked.catch(() => undefined);
      const type = lockState ? answer.properties?.type : undefined;
      // oxlint-disable-next-line typescript/only-throw-error -- a record, as failed requests reject with
      throw { type, payload: lockState?.properties } satisfies PinError;
    }
  }

  #submitPin = async (pin: string) => {
    const { dialog } = this.state;
    // Compares the object, not the name: when the user has closed the pad and opened it again, a
    // late answer to the first one leaves the second alone.
    const isOpen = () => this.componentIsMounted() && this.state.dialog === dialog;
    try {
      await this.#unlock(pin);
      if (!this.componentIsMounted()) return;
      // Unlike in `#turn`, the mark waits for success, because the PIN may be wrong.
      this.#markActive('unlock');
      if (isOpen()) this.#close();
    } catch (error: any) {
      // Other errors go back to the pad, which called this. Too many attempts end here, since
      // another dialog takes the pad's place.
      if (error?.type !== 'TooManyAttempts') throw error;
      if (isOpen()) this.setState({ dialog: { name: 'lockedOut', error } });
    }
  };

  #dialog({ name, error }: Dialog): ReactNode {
    const say = (tag: string) => this.#say(tag);
    const question = {
      show: true,
      onHide: this.#close,
      closeButton: true,
      closedOutside: true,
      warning: true,
    };
    if (name === 'confirm') {
      return (
        <TextDialog
          {...question}
          title={say('UnlockModalTitle')}
          text={<Markup as="p" text={say('UnlockModalBody')} />}
        >
          <Button onClick={this.#confirm}>{say('UnlockModalConfirm')}</Button>
          <Button look="secondary" onClick={this.#close}>
            {say('UnlockModalCancel')}
          </Button>
        </TextDialog>
      );
    }
    if (name === 'lockedOut') {
      // Rounded up and never below 1: a block that ends in 90 seconds gives 2, one that is over or
      // has no time gives 1.
      const minutes = minutesUntil(error?.payload?.BlockedUntil);
      return (
        <TextDialog
          {...question}
          title={say('TooManyAttemptsTitle')}
          text={<Markup as="p" text={fillByPosition(say('TooManyAttemptsBody'), minutes)} />}
        >
          <Button onClick={this.#close}>{say('TooManyAttemptsButton')}</Button>
        </TextDialog>
      );
    }
    // What is left is `pin`. A new dialog name needs its own branch above, or it would show the
    // pad.
    return (
      <KitModal show className="pin_modal" onHide={this.#close}>
        <KitModal.Header closeButton>
          <KitModal.Title>{say('EnterPinModalTitle')}</KitModal.Title>
        </KitModal.Header>
        <KitModal.Body>
          <PinPad
            callback={this.#submitPin}
            l11n={getLocalisationByDeviceId(this.props.device.id)}
            doorName={getCustomNameOf(this.props.device)}
          />
        </KitModal.Body>
      </KitModal>
    );
  }

  #button(name: LockButton, icon: string, press: () => void): ReactNode {
    const { disabled, statesLoaded } = this.props;
    // `disabled` wins over this mark. It is told by `aria-disabled` and a missing handler, not by
    // the attribute `disabled`, so the button can still be focused and read out.
    const isActive = this.state.active[name];
    return (
      <button
        type="button"
        className={classes(
          name === 'unlock' ? 'up' : 'down',
          'button_unlock',
          disabled ? 'inactive' : isActive && 'active',
        )}
        aria-disabled={disabled || undefined}
        onClick={disabled ? undefined : press}
      >
        <span className="only_heard">
          {`${this.#say(name === 'unlock' ? 'UnlockTag' : 'LockTag')}: ${getCustomNameOf(this.props.device)}`}
        </span>
        {statesLoaded ? (
          <SvgIcon iconName={icon} />
        ) : (
          <Markup as="span" text={staticConfig.generalStatic.html.ANIMATED_DOTS} />
        )}
      </button>
    );
  }

  override render() {
    const { dialog } = this.state;
    return (
      <div className="ramp_buttons">
        {this.#button('unlock', System.Unlock, () => this.setState({ dialog: { name: 'confirm' } }))}
        {this.#button('lock', System.Lock, () => void this.#turn('lock'))}
        {/* With a key: each question is a dialog of its own, which is read out when it opens. */}
        {dialog && <Fragment key={dialog.name}>{this.#dialog(dialog)}</Fragment>}
      </div>
    );
  }
}
