/*
 * Turns a permission string into check boxes and a new selection back into a string. The component
 * keeps no copy, so the caller must pass the changed permission in again.
 */
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { CheckBoxPanel } from '../../ui/choices/checkBoxPanel.tsx';
import { ListItemInfo } from '../../ui/lists/listItems.tsx';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import { changePermission, getAllUserAccessRights, getRightsOfPermission } from './userAccessRights.ts';

interface AccessRightsChoiceProps {
  /** As the back end writes it. */
  permission: string;
  onChange: (permission: string) => void;
}

/** What a guest may do. */
export function AccessRightsChoice({ permission, onChange }: AccessRightsChoiceProps) {
  const chosen = getRightsOfPermission(permission).map(({ id }) => id);
  // Every available right is listed, and those contained in the permission are ticked.
  const items = getAllUserAccessRights().map((right) => ({ ...right, checked: chosen.includes(right.id) }));
  // The old permission goes into changePermission together with the selected ids. An empty
  // permission brings up the error banner, since a guest needs some right.
  return (
    <>
      <ListItemInfo>{coreLocalise('AccessRightsDescTag')}</ListItemInfo>
      <CheckBoxPanel
        headerName={coreLocalise('AccessRightsTag')}
        items={items}
        defaultExpanded
        multipleSelection
        isSelectAllHide
        onChange={({ selectedIds }) => onChange(changePermission(permission, selectedIds))}
      />
      {!permission && <ErrorBanner text={coreLocalise('AccessRightsMissingTag')} />}
    </>
  );
}
