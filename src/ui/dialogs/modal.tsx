/*
 * Puts a question with two buttons, or a notice with one, into a dialog and turns the tap into a
 * choice for the owner. The owner holds `show`, so closing is a request to it, made after the
 * choice is reported. Once the dialog is in the document, its body is coloured by hand if a
 * warning is found there.
 */
import { Component, type ReactNode } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { Button } from '../button.tsx';
import { Markup } from '../markup.tsx';
import { SvgIcon } from '../svgIcon.tsx';
import { KitModal } from './kitModal.tsx';

export type ModalChoice = 'proceed' | 'halt' | 'done';

export interface ModalProps {
  show?: boolean;
  /**
   * `string & {}` admits any text while editors still suggest the three names; an unknown kind
   * draws an empty `div`.
   */
  modalType?: 'twoButton' | 'reverted' | 'oneButton' | (string & {});
  modalTitle?: ReactNode;
  /** A text is markup: foreign text in it goes through `escapeMarkup`. */
  messageBody?: ReactNode;
  iconRequired?: boolean;
  modalIconName?: string;
  iconParentDivClass?: string;
  hideCloseButton?: boolean;
  proceedMessage?: ReactNode;
  cancelMessage?: ReactNode;
  proceedButtonDisabled?: boolean;
  /** The proceed button throws something away. */
  proceedDiscards?: boolean;
  setCancelButtonPrimary?: boolean;
  setCancelButtonBottom?: boolean;
  actionMessage?: ReactNode;
  oneButtonType?: string;
  triggerActions?: (choice: ModalChoice) => void;
  closeModal?: () => void;
  /**
   * Concerns the halt button alone: proceeding and the close button still ask the owner to close.
   */
  notHideModal?: boolean;
}

/** Of a question that asks for care. */
export const warningLook = {
  iconRequired: true,
  modalIconName: staticConfig.generalStatic.System.OverlayError,
  iconParentDivClass: 'warning',
} as const;

/** The app's question to the user: reports the choice, then asks its owner to close it. */
export class Modal extends Component<ModalProps> {
  override componentDidMount(): void {
    if (this.props.show) this.#takeWarningLook();
  }

  /**
   * Acts only on the change from hidden to shown, as the body is a new element at each opening.
   */
  override componentDidUpdate(previous: ModalProps): void {
    if (this.props.show && !previous.show) this.#takeWarningLook();
  }

  #takeWarningLook(): void {
    if (!document.querySelector('.warning')) return;
    // React leaves a class added by hand alone as long as the `className` it has set itself stays
    // the same.
    for (const body of document.querySelectorAll('.modal-body')) body.classList.add('warning_page');
  }

  #close = () => this.props.closeModal?.();

  #proceed = () => {
    this.props.triggerActions?.('proceed');
    this.props.closeModal?.();
  };

  #halt = () => {
    this.props.triggerActions?.('halt');
    if (!this.props.notHideModal) this.props.closeModal?.();
  };

  #buttons(): ReactNode {
    const { props } = this;
    // Reports 'done' without asking to close: that is left to the owner.
    if (props.modalType === 'oneButton') {
      return (
        <button type="button" className={props.oneButtonType} onClick={() => props.triggerActions?.('done')}>
          {props.actionMessage}
        </button>
      );
    }
    // `setCancelButtonPrimary` outweighs this look: with both set, proceed is 'secondary' and halt
    // 'main'.
    const mainLook = props.proceedDiscards ? 'danger' : 'main';
    const proceed = (
      <Button
        key="proceed"
        look={props.setCancelButtonPrimary ? 'secondary' : mainLook}
        disabled={props.proceedButtonDisabled}
        onClick={this.#proceed}
      >
        {props.proceedMessage}
      </Button>
    );
    const halt = (
      <Button key="halt" look={props.setCancelButtonPrimary ? 'main' : 'secondary'} onClick={this.#halt}>
        {props.cancelMessage}
      </Button>
    );
    // A plain 'twoButton' gives halt, then proceed; either condition turns them round, and both
    // together do no more than one.
    const proceedFirst = props.modalType === 'reverted' || props.setCancelButtonBottom;
    return proceedFirst ? [proceed, halt] : [halt, proceed];
  }

  override render() {
    const { props } = this;
    if (!['twoButton', 'reverted', 'oneButton'].includes(props.modalType ?? '')) return <div />;
    const icon = props.iconRequired && <SvgIcon iconName={props.modalIconName} />;
    return (
      <KitModal show={props.show} onHide={this.#close} backdrop="static">
        <KitModal.Header closeButton={!props.hideCloseButton}>
          {props.iconParentDivClass && icon ? <div className={props.iconParentDivClass}>{icon}</div> : icon}
          <KitModal.Title>{props.modalTitle}</KitModal.Title>
        </KitModal.Header>
        <KitModal.Body>
          {typeof props.messageBody === 'string' ? (
            <Markup as="p" text={props.messageBody} />
          ) : (
            props.messageBody
          )}
        </KitModal.Body>
        <KitModal.Footer>{this.#buttons()}</KitModal.Footer>
      </KitModal>
    );
  }
}
