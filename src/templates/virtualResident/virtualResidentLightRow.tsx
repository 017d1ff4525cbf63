/*
 * Draws one lamp as a list row in one of two forms, chosen by whether onDelete is given: a plain
 * row to read, or a row with a link and a delete button.
 */
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Link } from '../../ui/link.tsx';
import { ListItemMain } from '../../ui/lists/listItems.tsx';
import { RowTitle } from '../../ui/lists/rowTitle.tsx';
import { MainContentWithSides } from '../../ui/pages/pageElements.tsx';
import { SvgButton } from '../../ui/svgButton.tsx';
import type { VirtualResidentLight } from './virtualResidentViewModel.ts';

interface VirtualResidentLightRowProps {
  light: VirtualResidentLight;
  /** With it the row also leads to the settings of the lamps. */
  onDelete?: () => void;
}

export function VirtualResidentLightRow({ light, onDelete }: VirtualResidentLightRowProps) {
  const { label, locationName } = light;
  // The summary passes no onDelete and gets this form, with nothing to tap. The paragraph is left
  // out when the lamp has no locationName.
  if (!onDelete) return <ListItemMain title={label}>{locationName && <p>{locationName}</p>}</ListItemMain>;
  // The button is handed over as the action, outside the link, so deleting does not also open the
  // settings. Its alt text includes the label to tell the rows' buttons apart.
  return (
    <MainContentWithSides
      className="list_item"
      action={
        <SvgButton
          icon="delete"
          alt={`${coreLocalise('SvgAlt_ButtonDelete')}: ${label}`}
          onClick={onDelete}
        />
      }
    >
      <Link to="/virtualResidentLightsSettings" className="list_item_tap">
        <RowTitle>{label}</RowTitle>
        {locationName && <p>{locationName}</p>}
      </Link>
    </MainContentWithSides>
  );
}
