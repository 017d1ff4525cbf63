/*
 * Two pages that decide what becomes of a stored configuration, each reporting through the
 * keepConfig callback. The first one keeps it on the continue button and gives it up only after a
 * second question. The second one has nothing to keep: it continues with false at once, or cancels
 * the setup. Neither page changes the stored configuration itself; that is left to whoever passes
 * the callback.
 */
import { useState } from 'react';
import { staticConfig } from '../config/staticConfig.ts';
import { actions } from '../data/stores/actionSets.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { Button } from '../ui/button.tsx';
import { DeleteDeviceModal } from '../ui/dialogs/deleteDeviceModal.tsx';
import { ListItemAnchor, ListItemInfo } from '../ui/lists/listItems.tsx';
import { tappable } from '../ui/tappable.ts';
import { FTUPage } from './pageShells.tsx';
import { SetupText } from './setupText.tsx';

const { CONFIG_TYPE, shcqCompatible, shcqIncompatible } = staticConfig.generalStatic;

export interface KeepConfigProps {
  /** True: the stored configuration comes along. */
  keepConfig: (keep: boolean) => void;
}

/** An earlier unit has left settings that fit the new one. */
export function ConfigAvailablePage({
  keepConfig,
  configType,
}: KeepConfigProps & { configType: 'SameConfig' | 'OldConfig' }) {
  const [isAsking, ask] = useState(false);
  // Serves both configuration types: as the entry to tap for one of them, and as the label of the
  // confirming button for both.
  const startFromScratch = coreLocalise('FTU.ConfigAvailable.SameConfig.Line2');
  // One caller is a link to '#', whose default would change the address; the event is optional for
  // callers without one. Nothing is decided yet, only the question opens.
  const startAfresh = (event?: { preventDefault(): void }) => {
    event?.preventDefault();
    ask(true);
  };
  return (
    <FTUPage
      fullBleed
      title={coreLocalise('FTU.ConfigAvailable.Title')}
      iframeSrc={shcqCompatible}
      continueButtonText={coreLocalise('FTU.ConfigAvailable.KeepConfig')}
      handleNext={() => keepConfig(true)}
    >
      <SetupText tag={`FTU.ConfigAvailable.${configType}.Line1`} />
      {configType === CONFIG_TYPE.OLD_VERSION ? (
        <>
          <SetupText tag="FTU.ConfigAvailable.OldConfig.Warning" />
          <ListItemInfo className="setup_text">
            {coreLocalise('FTU.ConfigAvailable.OldConfig.Line2')}{' '}
            <a href="#" {...tappable(startAfresh)}>
              {coreLocalise('HereTag')}
            </a>
            .
          </ListItemInfo>
        </>
      ) : (
        <ListItemAnchor title={startFromScratch} onClick={startAfresh} />
      )}
      <DeleteDeviceModal
        show={isAsking}
        customText={{
          title: coreLocalise('FTU.ConfigAvailable.LossTitle'),
          body: coreLocalise('FTU.ConfigAvailable.LossBody'),
          proceed: startFromScratch,
        }}
        onCancel={() => ask(false)}
        onDelete={() => {
          // The only path to false on this page, behind the confirmation. The question is closed
          // first, before the caller acts on the answer.
          ask(false);
          keepConfig(false);
        }}
      />
    </FTUPage>
  );
}

/** The settings of the earlier unit are of no use to this one. */
export function ConfigIncompatiblePage({ keepConfig }: KeepConfigProps) {
  const cancel = () => {
    // The reset comes before the move, so the selection page doesn't open on the data of the old
    // attempt.
    actions.resetRegistrationData();
    NavigationHistoryCache.goTo('/firstTimeUse/selectShc');
  };
  return (
    <FTUPage title={coreLocalise('FTU.ConfigIncompatible.Title')} iframeSrc={shcqIncompatible}>
      <SetupText tag="FTU.ConfigIncompatible.Line1" />
      <SetupText tag="FTU.ConfigIncompatible.Line2" />
      <div className="setup_buttons">
        <Button onClick={() => keepConfig(false)}>{coreLocalise('ContinueButtonCaption')}</Button>
        <Button look="secondary" onClick={cancel}>
          {coreLocalise('CancelSetupCaption')}
        </Button>
      </div>
    </FTUPage>
  );
}
