/*
 * Draws one section for the heating and one for the sensors of an existing rule, each with a row
 * that names the chosen devices. A click stores the type in the view model and opens the shared
 * edit page, which reads that type to know which devices to list. The type is thus the only thing
 * that tells the two uses of the page apart.
 */
import type { TextTag } from '../../config/laterTexts.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { LabelWithDescription } from '../../ui/lists/labelWithDescription.tsx';
import { ListGroup, ListGroupItem } from '../../ui/lists/listGroup.tsx';
import { RowTitle } from '../../ui/lists/rowTitle.tsx';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import { MainContentWithSides } from '../../ui/pages/pageElements.tsx';
import { SvgIcon } from '../../ui/svgIcon.tsx';
import type { WindowReductionViewModel } from './windowReductionViewModel.ts';

const { System, WINDOW_REDUCTION_LOCATION_TYPE } = staticConfig.generalStatic;

const { Heating, WindowsAndDoors } = WINDOW_REDUCTION_LOCATION_TYPE;

/**
 * The order here is the order on the page. A further type also needs a key in chosen below, and a
 * branch in the getLocations, getSelectedLocations and setSelectedLocations of the view model.
 */
const entries: { type: string; label: TextTag; description: TextTag; title: TextTag }[] = [
  {
    type: Heating,
    label: 'WindowReductionLocationTag',
    description: 'WindowReductionHeatingDevicesDescriptionTag',
    title: 'WindowReductionHeatingDevicesTag',
  },
  {
    type: WindowsAndDoors,
    label: 'WindowReductionWindowsSensorsTag',
    description: 'WindowReductionWindowsSensorsDescriptionTag',
    title: 'WindowReductionWindowsAndDoorsTag',
  },
];

interface WindowReductionEditControlProps {
  viewModel: WindowReductionViewModel;
  editLocationLink: string;
}

/** Leads to the heating and to the sensors of the rule. */
export function WindowReductionEditControl({ viewModel, editLocationLink }: WindowReductionEditControlProps) {
  // The type is set before the navigation, because the target page shows the devices of whatever
  // type is stored when it renders.
  const open = (type: string) => {
    viewModel.setSelectedLocationType(type);
    NavigationHistoryCache.goTo(editLocationLink);
  };
  // Keyed by the same types as entries, which is why the lookup below can do without a check for
  // undefined.
  const chosen = {
    [Heating]: viewModel.selectedActionsDevices,
    [WindowsAndDoors]: viewModel.selectedTriggersDevices,
  };
  return entries.map(({ type, label, description, title }) => {
    // Asks what is on offer, not what is chosen: a row with nothing chosen can still be opened,
    // one with nothing to choose from cannot.
    const isEmpty = viewModel.getLocations(type).length === 0;
    return (
      <section key={type}>
        <LabelWithDescription text={label} description={description} />
        <ListGroup>
          <ListGroupItem disabled={isEmpty} onClick={() => open(type)}>
            <MainContentWithSides action={<SvgIcon iconName={System.Next} />}>
              <RowTitle>{coreLocalise(title)}</RowTitle>
              <p>{chosen[type]!.map(({ label }) => label).join(', ') || coreLocalise('NothingChosenTag')}</p>
            </MainContentWithSides>
          </ListGroupItem>
        </ListGroup>
        {isEmpty && <ErrorBanner text={coreLocalise('WindowReductionNoDevicesAvailableTag')} />}
      </section>
    );
  });
}
