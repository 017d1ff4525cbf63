import { Component, type ReactNode, Suspense, use } from 'react';
import { areStatesOld } from '../data/homeStores/capabilityState.ts';
import { noteCleanUp } from '../data/homeStores/taps.ts';
import { log } from '../log/log.ts';
import { BeginsAnew } from '../ui/dialogs/kitModal.tsx';
import { QuietMoment } from '../ui/pages/quietMoment.tsx';
import { Rests } from '../ui/pages/restingPage.tsx';

interface PluginBoundaryProps {
  /** Drawn in the place of a component that fails. */
  standIn?: ReactNode;
  children: ReactNode;
}

/** Holds a component that a plug-in exports: its failure costs nothing but its own place. */
export class PluginBoundary extends Component<PluginBoundaryProps, { failed: boolean }> {
  override state = { failed: false };
  readonly #mayShowOldStates = areStatesOld();

  static getDerivedStateFromError(): { failed: boolean } {
    return { failed: true };
  }

  override componentDidCatch(error: unknown): void {
    log.error('A component of a plug-in failed', error);
  }

  override componentWillUnmount(): void {
    noteCleanUp();
  }

  override render() {
    if (this.state.failed) return this.props.standIn;
    // A part that waits for a file would take away the page around it.
    return (
      <>
        {this.#mayShowOldStates && <QuietMoment />}
        <Suspense>{this.props.children}</Suspense>
      </>
    );
  }
}

/**
 * The same for one that tells states and switches. It begins anew when its page comes back: a plug-in knows no rest, and
 * what it has ended in a clean-up would stay ended. Only while one of its dialogs is open, or somebody is at work there
 * (`ui/pages/pageUse.ts`), it stays as it is: what was entered would be lost.
 */
export const PluginView = (props: PluginBoundaryProps) => (
  <BeginsAnew value>
    <PluginBoundary key={use(Rests)} {...props} />
  </BeginsAnew>
);
