import { staticConfig } from '../../config/staticConfig.ts';
import { isFriend } from '../../data/domain/users.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import type { CheckBoxItem } from '../../ui/choices/checkBoxPanel.tsx';

const { accessRights, configureRights, controlAndExecuteRights } = staticConfig.generalStatic;

/** New records each time: the boxes are ticked in them. */
export const getAllUserAccessRights = (): CheckBoxItem[] =>
  accessRights.map(({ name, description }, index) => ({
    id: String(index),
    title: coreLocalise(name),
    description: coreLocalise(description),
  }));

export const getControlAndExecuteAccessRight = (): CheckBoxItem[] => getAllUserAccessRights().slice(0, 1);

/** The back end's names for a choice of rights. Only the number counts: the second right includes the first. */
export function getUserAccessRights(rights: readonly unknown[]): string {
  const permissions = [[], controlAndExecuteRights, configureRights][rights.length] ?? [];
  return permissions.join(',');
}

export const getRightsOfPermission = (permission: string): CheckBoxItem[] => {
  if (!permission) return [];
  return isFriend({ config: { permission } }) ? getAllUserAccessRights() : getControlAndExecuteAccessRight();
};

const configure = '1';

/** Configuring never stands alone: it brings the first right along, and goes with it. */
export function changePermission(permission: string, selectedIds: readonly string[]): string {
  const isAlone = selectedIds.length === 1 && selectedIds[0] === configure;
  if (!isAlone) return getUserAccessRights(selectedIds);
  return permission ? '' : getUserAccessRights(getAllUserAccessRights());
}
