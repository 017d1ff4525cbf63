import type { ReactNode } from 'react';
import { isShcQuorelOrVirtual } from '../../data/domain/currentShc.ts';
import { actions } from '../../data/stores/actionSets.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { BlockingModal } from '../../ui/dialogs/blockingModal.tsx';
import { RestingPage } from '../../ui/pages/restingPage.tsx';
import { useStore } from '../../ui/useHome.tsx';
import { TakeoverOverlay } from './takeoverOverlay.tsx';

const states = {
  classic: { updating: 'Downloading', rebooting: 'Rebooting' },
  later: { updating: 'updating', rebooting: 'shuttingDown' },
};

interface ShcUpdateOverlayProps {
  path: string;
  children?: ReactNode;
}

/** While the central unit updates or restarts there is nothing to operate: this stands in place of the whole shell. */
export function ShcUpdateOverlay({ path, children }: ShcUpdateOverlayProps) {
  const osState = useStore('shc', ({ settings }) => settings?.osState);
  const { updating, rebooting } = states[isShcQuorelOrVirtual() ? 'later' : 'classic'];
  const isAway = osState === updating || osState === rebooting;
  const notice = (
    <>
      {osState === updating ? <ShcDownloadingModal /> : <ShcRebootingModal />}
      {/* That of the shell rests with it, and the unit can raise an alarm until it restarts. */}
      <TakeoverOverlay path={path} />
    </>
  );
  return (
    <RestingPage path={path} instead={isAway && notice}>
      {children}
    </RestingPage>
  );
}

function ShcDownloadingModal() {
  return (
    <BlockingModal
      show
      title={coreLocalise('DownloadingModalTitle')}
      description={coreLocalise('DownloadingModalBody')}
    />
  );
}

function ShcRebootingModal() {
  return (
    <BlockingModal
      show
      icon="GR_Icons_System_overlay_error"
      title={coreLocalise('ShcRebootingModalTitle')}
      description={coreLocalise('ShcRebootingModalBody')}
      button={<span id="LogoutButtonTag">{coreLocalise('LogoutButtonTag')}</span>}
      onClick={() => actions.logout()}
    />
  );
}
