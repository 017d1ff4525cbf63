/*
 * Shows the dialogs and overlays of the app. Nearly all of them would cover the gallery, so they
 * are wrapped in `Opened`, which passes a `close` function to `draw`. The examples hand that
 * function to whichever callbacks a dialog offers, so that every button in it leads back to the
 * gallery. What offers no callback is closed by a timer instead.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { BlockingModal } from '../ui/dialogs/blockingModal.tsx';
import { DeleteDeviceModal } from '../ui/dialogs/deleteDeviceModal.tsx';
import { IntroVideoPlayer } from '../ui/dialogs/introVideoPlayer.tsx';
import { KitModal } from '../ui/dialogs/kitModal.tsx';
import { Modal, warningLook } from '../ui/dialogs/modal.tsx';
import { PendingOverlay } from '../ui/dialogs/pendingOverlay.tsx';
import { TermsAcceptanceModal } from '../ui/dialogs/termsAcceptanceModal.tsx';
import { UnsavedChangesModal } from '../ui/dialogs/unsavedChangesModal.tsx';
import { WarningModal } from '../ui/dialogs/warningModal.tsx';
import { PendingAnimation } from '../ui/pages/pendingAnimation.tsx';
import { TopButtons } from '../ui/pages/topButtons.tsx';
import { type Examples, longText, Opened } from './example.tsx';

/**
 * Read once, when the module is loaded, so the static configuration must be complete by then.
 */
const { ConnectionError } = staticConfig.generalStatic.System;

/** Overlays have no way out of their own. */
const closeSoon = (close: () => void) => void setTimeout(close, 4000);

/**
 * The dialogs. Each is drawn with `show` already set, so it is up to `Opened` when it appears and
 * when it goes.
 */
export const modalExamples: Examples = {
  'Modal, two buttons': () => (
    <Opened
      label="Modal, two buttons"
      draw={(close) => (
        <Modal
          show
          modalType="twoButton"
          modalTitle="Stop adding the device?"
          messageBody="What you have entered <b>so far</b> is lost."
          {...warningLook}
          setCancelButtonPrimary
          proceedMessage="Stop"
          cancelMessage="Go on"
          closeModal={close}
        />
      )}
    />
  ),
  'Modal, one button': () => (
    <Opened
      label="Modal, one button, long text"
      draw={(close) => (
        <Modal
          show
          modalType="oneButton"
          modalTitle={longText}
          messageBody={`${longText} `.repeat(8)}
          oneButtonType="button_square positive"
          actionMessage="OK"
          triggerActions={close}
          closeModal={close}
        />
      )}
    />
  ),
  // The button is labelled "Settings", but here it only closes the dialog.
  BlockingModal: () => (
    <Opened
      label="BlockingModal"
      draw={(close) => (
        <BlockingModal
          show
          icon={ConnectionError}
          title="Your home is out of reach"
          description="This goes away by itself as soon as the connection is back."
          button="Settings"
          onClick={close}
        />
      )}
    />
  ),
  'BlockingModal, pending': () => (
    <Opened
      label="BlockingModal, pending (4 s)"
      draw={(close) => {
        // The delay of 4000 ms is also written in the label as "4 s". Change both together.
        closeSoon(close);
        // Without a button and a handler the dialog cannot be left by the user, so the timer above
        // has to end it.
        return <BlockingModal show title="You are offline" description="Waiting for the network." />;
      }}
    />
  ),
  // Continuing and closing are two callbacks of the dialog. Both must get `close`, or one of the
  // ways out would leave it open.
  WarningModal: () => (
    <Opened
      label="WarningModal"
      draw={(close) => (
        <WarningModal
          show
          headerText="The driver could not be installed"
          bodyText="The central unit is busy."
          bodyText2="Please try again in a few minutes."
          buttonText="OK"
          onContinue={close}
          onClose={close}
        />
      )}
    />
  ),
  // The dialog brings its own texts; only the way out is passed in.
  UnsavedChangesModal: () => (
    <Opened label="UnsavedChangesModal" draw={(close) => <UnsavedChangesModal show onClose={close} />} />
  ),
  // No device is involved: confirming does the same as cancelling.
  DeleteDeviceModal: () => (
    <Opened
      label="DeleteDeviceModal"
      draw={(close) => <DeleteDeviceModal show onCancel={close} onDelete={close} />}
    />
  ),
  // Accepting and closing share one callback, so the example shows no difference between them.
  TermsAcceptanceModal: () => (
    <Opened
      label="TermsAcceptanceModal"
      draw={(close) => <TermsAcceptanceModal show onAccept={close} onClose={close} />}
    />
  ),
  // The only dialog here that is put together from parts, with its header, title and body as
  // children. `onHide` is its single way out, for the close button as well as for a tap outside.
  KitModal: () => (
    <Opened
      label="KitModal, closes by a tap outside"
      draw={(close) => (
        <KitModal show onHide={close}>
          <KitModal.Header closeButton>
            <KitModal.Title>Plain dialog</KitModal.Title>
          </KitModal.Header>
          <KitModal.Body>Any content</KitModal.Body>
        </KitModal>
      )}
    />
  ),
};

/**
 * What is no dialog: animations, a video and buttons laid over a page. The first two are drawn in
 * place, the others are opened and closed like the dialogs above.
 */
export const overlayExamples: Examples = {
  // The address is looked up on drawing, not when the module is loaded.
  IntroVideoPlayer: () => <IntroVideoPlayer videoUrl={staticConfig.paths.videoPathForMigrationPage} />,
  // The text contains markup, to show that a part of it can be emphasised.
  PendingAnimation: () => <PendingAnimation show text="Looking for <b>new devices</b> …" />,
  PendingOverlay: () => (
    <Opened
      label="PendingOverlay (4 s)"
      draw={(close) => {
        // As with the pending dialog, the label names the same 4 seconds.
        closeSoon(close);
        // The progress is fixed at 40 and does not move while the overlay is shown.
        return (
          <PendingOverlay
            showOverlay
            pendingText="Loading your home"
            progressValue={40}
            progressThickness={8}
          />
        );
      }}
    />
  ),
  // Either button closes the example, so both can be tried.
  TopButtons: () => (
    <Opened
      label="TopButtons"
      draw={(close) => (
        <TopButtons
          leftButton={{ icon: 'back', action: close }}
          rightButton={{ icon: 'cancel', action: close }}
        />
      )}
    />
  ),
};
