/*
 * Asks whether a rule is to be deleted, by giving the dialog for devices texts about rules, while
 * the caller decides when it shows.
 */
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { DeleteDeviceModal } from '../../ui/dialogs/deleteDeviceModal.tsx';

export interface DeleteScenarioModalProps {
  show?: boolean;
  /** What the rule is called, when it comes from a wizard. */
  scenarioType?: string;
  onCancel: () => void;
  onDelete: () => void;
}

/**
 * The name goes in through a function, because `replace` would read `$&` in a plain string as a
 * pattern. An empty name gets the title for custom rules.
 */
export const DeleteScenarioModal = ({ scenarioType, ...dialog }: DeleteScenarioModalProps) => (
  <DeleteDeviceModal
    {...dialog}
    customText={{
      title: scenarioType
        ? coreLocalise('DeleteScenarioConfirmationTag').replace('{scenarioType}', () => scenarioType)
        : coreLocalise('DeleteCustomScenarioConfirmationTag'),
      body: coreLocalise('DeleteScenarioBodyTag'),
      proceed: coreLocalise('DeleteScenarioButtonTag'),
      cancel: coreLocalise('DoNotDeleteScenarioTag'),
    }}
  />
);
