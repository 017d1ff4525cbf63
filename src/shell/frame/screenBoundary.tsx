import { Component, type ReactNode } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { listenTo } from '../../data/stores/actionSet.ts';
import { systemActions } from '../../data/stores/actionSets.ts';
import { askRelease, ReplacedError, SpentError } from '../../data/transport/newRelease.ts';
import { delay, growingWait } from '../../data/transport/promiseUtils.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { log } from '../../log/log.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { NoticePage } from '../../ui/pages/noticePage.tsx';
import { SvgIcon } from '../../ui/svgIcon.tsx';

interface BoundaryState {
  path?: string;
  failed: boolean;
  /** Loading the page anew would lose what the user has entered. */
  isSpent?: boolean;
  /** The app has a new version. */
  isReplaced?: boolean;
}

/** A screen that fails, a plug-in's for instance, leaves the rest of the app working. */
export class ScreenBoundary extends Component<{ path: string; children: ReactNode }, BoundaryState> {
  override state: BoundaryState = { failed: false };

  static getDerivedStateFromError(error: unknown): Partial<BoundaryState> {
    return {
      failed: true,
      isSpent: error instanceof SpentError,
      isReplaced: error instanceof ReplacedError,
    };
  }

  /** Another page gets its own chance. */
  static getDerivedStateFromProps({ path }: { path: string }, state: BoundaryState): BoundaryState | null {
    return path === state.path ? null : { path, failed: false };
  }

  #endListening: (() => void) | undefined;
  readonly #retry = () => this.setState({ failed: false });

  /** Without network the file of a screen may not have come. */
  override componentDidMount(): void {
    const network = { onAppConnected: this.#retry, onAppDisconnected: this.#retry };
    this.#endListening = listenTo(network, systemActions);
  }

  override componentWillUnmount(): void {
    this.#endListening?.();
  }

  override componentDidCatch(error: unknown): void {
    log.error('A screen failed', error);
    void this.#retryAfterSilence();
  }

  /** The line may have been silent for longer than a screen waits for its file. */
  async #retryAfterSilence(): Promise<void> {
    let failures = 0;
    while (this.state.failed && !(await askRelease())) await delay(growingWait(failures++)).promise;
    if (failures > 0) this.#retry();
  }

  override render() {
    const { failed, isSpent, isReplaced } = this.state;
    if (!failed) return this.props.children;
    return (
      <NoticePage
        warning
        picture={<SvgIcon iconName={staticConfig.generalStatic.System.BrokenError} />}
        title={coreLocalise(isReplaced ? 'AppReplacedTitle' : 'ScreenFailedTitle')}
        text={coreLocalise(isSpent ? 'ReloadLosesBody' : 'ScreenFailedBody')}
      >
        <Button onClick={() => globalThis.location.reload()}>{coreLocalise('ReloadButtonTag')}</Button>
        {isSpent && (
          <Button look="secondary" onClick={() => NavigationHistoryCache.goBack()}>
            {coreLocalise('GoBackTag')}
          </Button>
        )}
      </NoticePage>
    );
  }
}
