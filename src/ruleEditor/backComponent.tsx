import { ExitHeader, type ExitHeaderProps } from './exitHeader.tsx';

/** For the steps in between. */
export const BackComponent = (props: ExitHeaderProps) => (
  <ExitHeader {...props} icon="back" buttons={{ setCancelButtonPrimary: true }} />
);
