import { staticConfig } from '../../config/staticConfig.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ChildPanelSelector } from '../../ui/choices/childPanelSelector.tsx';

const group = 'SelectLocationType';

interface LocationTypeSelectorProps {
  /** The key of the selection entry. */
  componentName: string;
  type: string;
  /** Stands there while there is no type. */
  invitation?: string;
  /** Runs on the page of the choice, when the form is gone. */
  onChosen: (type: string) => void;
}

/** What a room is used as. */
export function LocationTypeSelector({
  componentName,
  type,
  invitation,
  onChosen,
}: LocationTypeSelectorProps) {
  const children = staticConfig.locationTypes.map((id) => ({ id, label: coreLocalise(id) }));
  return (
    <ChildPanelSelector
      componentName={componentName}
      items={[{ id: group, label: coreLocalise(group), children }]}
      selectedItem={group}
      selectedChildItem={type}
      backPageTitle={coreLocalise('LocationType')}
      sectionHeader={coreLocalise('LocationTypeTag')}
      newItemHeader={invitation}
      hideCollapsible
      hideChildArrow
      hideChildItemIcon
      isSortedList
      onSelection={({ childId }) => onChosen(childId)}
    />
  );
}
