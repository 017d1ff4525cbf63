import { useEffect, useState } from 'react';
import { currentSlot } from '../../data/domain/accountSlot.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { BlockingModal } from './blockingModal.tsx';

/** Whoever is told to look after a unit that only restarts may pull its plug in the middle of it. */
export function ShcOfflineModal() {
  const { unitBackBy: backBy = 0 } = currentSlot();
  const [isRestarting, setRestarting] = useState(() => Date.now() < backBy);
  useEffect(() => {
    const timer = setTimeout(() => setRestarting(false), backBy - Date.now());
    return () => clearTimeout(timer);
  }, [backBy]);
  return (
    <BlockingModal
      show
      title={coreLocalise(isRestarting ? 'ShcRebootingModalTitle' : 'ShcOfflineTitle')}
      description={coreLocalise(isRestarting ? 'ShcRebootingModalBody' : 'ShcOfflineDescription')}
      button={coreLocalise('SystemSettings')}
      onClick={() => NavigationHistoryCache.goTo('/settings')}
    />
  );
}
