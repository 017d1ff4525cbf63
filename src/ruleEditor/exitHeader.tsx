/*
 * Draws a header with one button that leaves the page, at once or after a question. The button
 * and, where confirmation is wanted, the back key share #onClick, so both ask the same way.
 * Choosing to proceed in the dialog, or needing no confirmation, leads to #leave, which is the one
 * place that navigates.
 */
import { coreLocalise } from '../text/localisationHelpers.ts';
import { BackKey } from '../ui/backKey.ts';
import { Modal, type ModalProps, warningLook } from '../ui/dialogs/modal.tsx';
import { PageHeader, WizardHeader } from '../ui/pages/pageElements.tsx';
import { PromiseTrackingPage } from '../ui/pages/promiseTrackingPage.ts';
import { SvgButton } from '../ui/svgButton.tsx';

export interface ExitHeaderProps {
  /** Shown as it is: it may be a name. */
  title?: string;
  /** The page to go back to. */
  redirectLink: string;
  /** Asks first. */
  showPopUpConfirmation?: boolean;
  /**
   * Chooses the wizard header over the plain one. Without it the percentage is ignored; with it, a
   * missing percentage shows as 0%.
   */
  showProgressBar?: boolean;
  /** In percent. */
  progressBarPercentage?: number;
}

interface Props extends ExitHeaderProps {
  icon: 'back' | 'cancel';
  /**
   * Spread over the dialog's fixed props; the type limits callers to these two.
   */
  buttons: Pick<ModalProps, 'setCancelButtonPrimary' | 'setCancelButtonBottom'>;
  onLeave?: () => void;
}

/** A header whose button leaves the editor or a wizard. */
export class ExitHeader extends PromiseTrackingPage<Props, { isAsking: boolean }> {
  constructor(props: Props) {
    super(props);
    this.state = { isAsking: false };
  }

  #leave = (): void => {
    // Runs before the navigation, and not at all when the user cancels.
    this.props.onLeave?.();
    this.goBackTo(this.props.redirectLink);
  };

  #onClick = (): void => {
    // Just opens the dialog. Pressing back again while it is open sets the same value and changes
    // nothing.
    if (this.props.showPopUpConfirmation) this.setState({ isAsking: true });
    else this.#leave();
  };

  override render() {
    const {
      title,
      icon,
      buttons,
      showPopUpConfirmation,
      showProgressBar,
      progressBarPercentage = 0,
    } = this.props;
    // Built once, since either header takes the same button.
    const button = <SvgButton icon={icon} onClick={this.#onClick} />;
    return (
      <>
        {showProgressBar ? (
          <WizardHeader title={title} progress={`${progressBarPercentage}%`}>
            {button}
          </WizardHeader>
        ) : (
          <PageHeader title={title}>{button}</PageHeader>
        )}
        {showPopUpConfirmation && <BackKey onPress={this.#onClick} />}
        <Modal
          show={this.state.isAsking}
          modalType="twoButton"
          modalTitle={coreLocalise('ExitScenarioCreation')}
          messageBody={coreLocalise('ExitScenarioCreationTag')}
          proceedMessage={coreLocalise('OkTag')}
          cancelMessage={coreLocalise('CancelTag')}
          {...warningLook}
          hideCloseButton
          proceedDiscards
          {...buttons}
          triggerActions={(choice) => choice === 'proceed' && this.#leave()}
          closeModal={() => this.setState({ isAsking: false })}
        />
      </>
    );
  }
}
