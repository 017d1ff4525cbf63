import { ExitHeader, type ExitHeaderProps } from './exitHeader.tsx';

export interface WizardCancelHeaderProps extends ExitHeaderProps {
  /** The question's Cancel stands below its OK. */
  setCancelButtonBottom?: boolean;
  /** Called before leaving. */
  onButtonClicked?: () => void;
}

/** For pages on which a piece of work begins, or is all done: its cross gives the work up. */
export const WizardCancelHeader = ({
  setCancelButtonBottom,
  onButtonClicked,
  ...header
}: WizardCancelHeaderProps) => (
  <ExitHeader {...header} icon="cancel" buttons={{ setCancelButtonBottom }} onLeave={onButtonClicked} />
);
