/*
 * Draws devices as rows with an optional room line, and supplies the tick and the empty-list
 * message as parts of their own. The output mode decides what stands at a row's end, and whether
 * the chosen row is highlighted. The selection belongs to the caller, who learns of a tap through
 * the callback and must pass the new choice back in.
 */
import { Fragment, type ReactNode } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ListGroup, ListGroupItem } from '../../ui/lists/listGroup.tsx';
import { ListItemMain, ListItemSeparator } from '../../ui/lists/listItems.tsx';
import { RowTitle } from '../../ui/lists/rowTitle.tsx';
import { MainContentWithSides } from '../../ui/pages/pageElements.tsx';
import { SvgIcon } from '../../ui/svgIcon.tsx';

const { System } = staticConfig.generalStatic;

export const Tick = () => <SvgIcon iconName={System.Check} altText="SvgAlt_Ticked" />;

export const NoDevices = () => (
  <ListItemMain>{coreLocalise('AbstractScenarioNoDevicesFoundTag')}</ListItemMain>
);

export interface DeviceChoice {
  id: string;
  label: string;
  /**
   * Left out of the row when it equals the label, so a device named after its room does not show
   * the name twice.
   */
  locationName?: string;
  /** Parts it from the next one. */
  leaveSpace?: boolean;
}

export interface TemplateDevicePickListProps<D extends DeviceChoice> {
  devices: readonly D[];
  selectedDevice?: Pick<D, 'id'>;
  /** Without it the list only tells. */
  onSelectionChanged?: (device: D) => void;
  /** The chosen row has a tick. In any other mode a tap leads on, and each row has an arrow. */
  outputIconMode?: string;
}

/** Devices with their rooms, one of which the user chooses. */
export function TemplateDevicePickList<D extends DeviceChoice>({
  devices,
  selectedDevice,
  onSelectionChanged,
  outputIconMode = 'Tick',
}: TemplateDevicePickListProps<D>) {
  if (devices.length === 0) return <NoDevices />;
  // Any value other than 'Tick' means arrows, and then the chosen row is not highlighted either.
  const ticks = outputIconMode === 'Tick';

  // In tick mode an unchosen row yields false, which React draws as nothing.
  const iconOf = (isChosen: boolean): ReactNode =>
    ticks ? isChosen && <Tick /> : <SvgIcon iconName={System.Next} />;
  return (
    <ListGroup>
      {devices.map((device) => {
        const isChosen = device.id === selectedDevice?.id;
        // The key sits on the fragment because one device may give two list entries, its row and
        // the separator after it.
        return (
          <Fragment key={device.id}>
            <ListGroupItem
              active={ticks && isChosen}
              onClick={onSelectionChanged && (() => onSelectionChanged(device))}
            >
              <MainContentWithSides action={iconOf(isChosen)}>
                {onSelectionChanged ? <RowTitle>{device.label}</RowTitle> : <h3>{device.label}</h3>}
                {device.locationName && device.locationName !== device.label && <p>{device.locationName}</p>}
              </MainContentWithSides>
            </ListGroupItem>
            {device.leaveSpace && (
              <li>
                <ListItemSeparator />
              </li>
            )}
          </Fragment>
        );
      })}
    </ListGroup>
  );
}
