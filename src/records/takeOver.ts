import type { ComponentType } from 'react';

/** A blocking overlay over the whole screen. Without any button it stays until whoever raised it removes it. */
export interface TakeOver {
  id: string;
  /** "GenericOverlay", "ModalOverlay" with a `modal` of the caller's, or a message of the back end. */
  type: string;
  errorCode?: number;
  iconName?: string;
  title?: string;
  /** May hold markup. For a message takeover it is the processed message record. */
  message?: any;
  /** A button of the message has failed. */
  hasFailed?: boolean;
  buttonTitle?: string;
  confirmAction?: () => void;
  rejectButtonTitle?: string;
  rejectAction?: () => void;
  modal?: ComponentType<any>;
}

/** Filled in by the catalogue in `shell/frame/appTakeovers.ts`. */
export interface NamedTakeOvers {}

export type TakeOverName = keyof NamedTakeOvers;

/** It tells something and asks nothing. */
export const isNotice = ({ type, buttonTitle, confirmAction, rejectAction }: TakeOver): boolean =>
  type === 'GenericOverlay' && Boolean(buttonTitle) && !confirmAction && !rejectAction;
