/*
 * Sets how many times the lamps may go on and how long they stay on, both held in the controller's
 * view model. The two inputs meet in change, which writes the count and the times together and
 * then redraws, so each input passes the other's stored value along unchanged. The slider is drawn
 * from a copy with its gaps filled. Going on leads back to an earlier page instead of opening a
 * new one.
 */
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ListItemInfo, ListItemMain } from '../../ui/lists/listItems.tsx';
import { SectionHeaderWithContent } from '../../ui/lists/sectionHeaders.tsx';
import { Slider, type SliderChange } from '../../ui/sliders/slider.tsx';
import { SingleSelectionList } from '../pages/singleSelectionList.tsx';
import { useRedraw, useWizardController } from '../pages/wizardController.ts';
import { asEditPageOf } from '../pages/wizardPageGuard.tsx';
import { WizardStep } from '../pages/wizardStep.tsx';
import { getVirtualResidentController } from '../templateControllerFactory.ts';
import type { VirtualResidentController } from './virtualResidentController.ts';
import { getTimeValueTagsForSlider, switchOnRange } from './virtualResidentSliders.ts';
import { type SwitchOnTime, timespan } from './virtualResidentViewModel.ts';

/**
 * The ids are the counts themselves as text: the list compares them with String(maxSwitchCount),
 * and a choice is turned back with Number(id). It is a function so that the labels are localised
 * at each render.
 */
const getSwitchOnOptions = () => [
  { id: '1', label: coreLocalise('AbstractScenarioVirtualResident_ActivationsOnce') },
  { id: '10', label: coreLocalise('AbstractScenarioVirtualResident_ActivationsOften') },
];

/** A slider without one of its values could not be moved. */
function withoutGaps(times: SwitchOnTime): SwitchOnTime {
  const [min, max] = times.map(({ value }) => value);
  // The default for a missing bound gives way to the other bound, so that min does not end up
  // above max. Without both, the span is 300 to 1800 seconds. With only a max of 120, min becomes
  // 120 too; with only a min of 3600, max becomes 3600.
  return timespan(min ?? Math.min(300, max ?? 300), max ?? Math.max(1800, min ?? 1800));
}

/** The third step: how often the lamps go on, and for how long. */
function VirtualResidentLightsSettings() {
  const controller = useWizardController<VirtualResidentController>(getVirtualResidentController, 3);
  const { viewModel } = controller;
  const redraw = useRedraw();
  const change = (maxSwitchCount: number, times: SwitchOnTime): void => {
    viewModel.updateSettings(maxSwitchCount, times);
    redraw();
  };
  const changeTime = ({ name, value }: SliderChange): void => {
    // Starts from the stored times, not from those withoutGaps filled in, so moving one handle
    // does not save a default for the other. The bound is replaced by a copy and the stored one is
    // left as it was.
    const times = viewModel.switchOnTimeTimespan.map((bound) =>
      bound.name === name ? { ...bound, value } : bound,
    );
    change(viewModel.maxSwitchCount, times);
  };
  // The page to return to depends on where the lamps are being chosen: the edit page of an
  // existing rule, or the time step of the wizard.
  const owner = viewModel.isInEditMode
    ? 'editAbstractScenario/VirtualResident'
    : 'virtualResidentTimespanPage';
  return (
    <WizardStep
      controller={controller}
      title={coreLocalise('AbstractScenarioVirtualResident_AddLightsTag')}
      onNext={() => NavigationHistoryCache.goBackTo(NavigationHistoryCache.getFilteredBackUrl([owner]))}
    >
      <SectionHeaderWithContent title={coreLocalise('AbstractScenarioVirtualResident_Activations')}>
        <ListItemInfo>{coreLocalise('AbstractScenarioVirtualResident_ActivationsDescription')}</ListItemInfo>
        <SingleSelectionList
          items={getSwitchOnOptions()}
          selectedItem={{ id: String(viewModel.maxSwitchCount) }}
          onSelectionChanged={({ id }) => change(Number(id), viewModel.switchOnTimeTimespan)}
        />
      </SectionHeaderWithContent>
      <SectionHeaderWithContent title={coreLocalise('AbstractScenarioVirtualResident_SwitchOnTime')}>
        <ListItemInfo>{coreLocalise('AbstractScenarioVirtualResident_SwitchOnTimeDescription')}</ListItemInfo>
        <ListItemMain>
          <div role="group" aria-label={coreLocalise('AbstractScenarioVirtualResident_SwitchOnTime')}>
            <Slider
              dataObject={withoutGaps(viewModel.switchOnTimeTimespan)}
              dataObjectSupplied
              propertyName={['min', 'max']}
              sliderType="slider_double"
              range={switchOnRange}
              step="60"
              valueTags={getTimeValueTagsForSlider('switchontime')}
              onChange={changeTime}
            />
          </div>
        </ListItemMain>
      </SectionHeaderWithContent>
    </WizardStep>
  );
}

export const VirtualResidentLightsSettingsPage = asEditPageOf('VirtualResident')(
  VirtualResidentLightsSettings,
);
