import { useEffect, useState } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { currentSlot } from '../../data/domain/accountSlot.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { BlockingModal } from './blockingModal.tsx';

const { EXTRA_LONG_TIMEOUT } = staticConfig.generalStatic;

const texts = {
  offline: { title: 'ShcOfflineTitle', description: 'ShcOfflineDescription' },
  restarting: { title: 'ShcRebootingModalTitle', description: 'ShcRebootingModalBody' },
  updating: { title: 'DownloadingModalTitle', description: 'DownloadingModalBody' },
} as const;

/** Whoever is told to look after a unit that is busy may pull its plug in the middle of an update. */
export function ShcOfflineModal() {
  const { unitBackBy: backBy = 0 } = currentSlot();
  const [isBusy, setBusy] = useState(() => Date.now() < backBy);
  useEffect(() => {
    const timer = setTimeout(() => setBusy(false), backBy - Date.now());
    return () => clearTimeout(timer);
  }, [backBy]);
  // After a new start only this tells: a mere restart is not given that much time.
  const [isLong] = useState(() => backBy - Date.now() > EXTRA_LONG_TIMEOUT);
  const busy = isLong || getStore('shc').state.updating ? 'updating' : 'restarting';
  const { title, description } = texts[isBusy ? busy : 'offline'];
  return (
    <BlockingModal
      show
      title={coreLocalise(title)}
      description={coreLocalise(description)}
      button={coreLocalise('SystemSettings')}
      onClick={() => NavigationHistoryCache.goTo('/settings')}
    />
  );
}
