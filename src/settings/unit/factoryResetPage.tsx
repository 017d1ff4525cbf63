/*
 * Shows the factory reset page, whose button opens a confirmation; the reset is requested once the
 * user confirms in that dialog. The page holds whether the dialog is open, and the dialog reports
 * back through onClose.
 */
import { useState } from 'react';
import { actions } from '../../data/stores/actionSets.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { DeleteDeviceModal } from '../../ui/dialogs/deleteDeviceModal.tsx';
import { ListItemInfo } from '../../ui/lists/listItems.tsx';
import { Markup } from '../../ui/markup.tsx';
import { Header } from '../../ui/pages/header.tsx';
import { FullbleedContainer, MainContentFrame } from '../../ui/pages/pageElements.tsx';

interface FactoryResetModalProps {
  show: boolean;
  onClose: () => void;
}

function FactoryResetModal({ show, onClose }: FactoryResetModalProps) {
  // Closes the dialog, requests the reset and shows the pending state. The reset action also sets
  // a mark in RestartStore, which then leaves the pending state alone when the unit disconnects;
  // without the mark, that disconnect would call changePendingState(false).
  const reset = () => {
    onClose();
    actions.resetShc();
    actions.changePendingState(true);
  };
  return (
    <DeleteDeviceModal
      show={show}
      customText={{
        title: coreLocalise('FactoryResetModalTitleTag'),
        body: coreLocalise('FactoryResetModalBodyTag'),
        proceed: coreLocalise('FactoryResetModalButtonTag'),
        cancel: coreLocalise('CancelTag'),
      }}
      onDelete={reset}
      onCancel={onClose}
    />
  );
}

/** Takes the account off its central unit. */
export function FactoryResetPage() {
  const [isAsking, ask] = useState(false);
  return (
    <FullbleedContainer
      buttonText={coreLocalise('FactoryResetButtonTag')}
      buttonLook="negative"
      onButtonClick={() => ask(true)}
    >
      <Header localisedTitle={coreLocalise('SettingsFactoryResetShcTag')} />
      <MainContentFrame>
        <ListItemInfo>
          <Markup text={coreLocalise('FactoryResetPageBody')} />
        </ListItemInfo>
      </MainContentFrame>
      <FactoryResetModal show={isAsking} onClose={() => ask(false)} />
    </FullbleedContainer>
  );
}
