import { coreLocalise } from '../text/localisationHelpers.ts';
import { ListItemLink } from '../ui/lists/listItems.tsx';

/** For devices that don't report by themselves. */
export const SelectDeviceTypeLink = () => (
  <ListItemLink link="/selectDeviceCategory" title={coreLocalise('selectDeviceType')} />
);
