import type { ReactNode } from 'react';
import { NextStepButton, type NextStepButtonProps } from './nextStepButton.tsx';
import { TopNav, type TopNavProps } from './topNav.tsx';

interface StepPageProps {
  header: TopNavProps;
  button: NextStepButtonProps;
  children: ReactNode;
}

/** One step: its header, its question and the button that leads on, always in view. */
export const StepPage = ({ header, button, children }: StepPageProps) => (
  <div className="fullbleed_container">
    <TopNav {...header} />
    <div className="fullbleed_content">{children}</div>
    <NextStepButton {...button} />
  </div>
);
