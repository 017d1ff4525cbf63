import { createContext, type ReactNode, useState } from 'react';
import { NextStepButton, type NextStepButtonProps } from './nextStepButton.tsx';
import { TopNav, type TopNavProps } from './topNav.tsx';

interface Step {
  /** What the question has to do before its answer counts. While it says so, the button leads nowhere. */
  holdBack?: () => boolean;
}

/** The step around a question. */
export const StepContext = createContext<Step>({});

interface StepPageProps {
  header: TopNavProps;
  button: NextStepButtonProps;
  children: ReactNode;
}

/** One step: its header, its question and the button that leads on, always in view. */
export function StepPage({ header, button, children }: StepPageProps) {
  const [step] = useState<Step>({});
  return (
    <StepContext value={step}>
      <div className="fullbleed_container">
        <TopNav {...header} />
        <div className="fullbleed_content">{children}</div>
        <NextStepButton {...button} isHeldBack={() => step.holdBack?.() ?? false} />
      </div>
    </StepContext>
  );
}
