import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { BlockingModal } from './blockingModal.tsx';

export function ShcOfflineModal() {
  return (
    <BlockingModal
      show
      title={coreLocalise('ShcOfflineTitle')}
      description={coreLocalise('ShcOfflineDescription')}
      button={coreLocalise('SystemSettings')}
      onClick={() => NavigationHistoryCache.goTo('/settings')}
    />
  );
}
