/*
 * Edits the days, the times of day and the lamps of one view model, which belongs to the owner and
 * is changed in place. Each input writes to the view model first and then calls #changed, which
 * redraws and tells the owner. There is no React state: every render reads the view model anew.
 * Choosing lamps happens on another page, while removing one is done here.
 */
import { Component, type ReactNode } from 'react';
import type { TextTag } from '../../config/laterTexts.ts';
import { getCapabilityByDeviceIdAndCapabilityType } from '../../data/domain/capabilityHelpers.ts';
import { getShc } from '../../data/domain/shcDeviceHelpers.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { ReportChart } from '../../reports/chart/reportChart.tsx';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { SwitchSelectBox } from '../../ui/choices/switchSelectBox.tsx';
import { SectionHeaderWithContent } from '../../ui/lists/sectionHeaders.tsx';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import { DatePicker } from '../../ui/pickers/datePicker.tsx';
import { Slider, type SliderChange } from '../../ui/sliders/slider.tsx';
import { getTimeAndHour } from '../hoursOfDay.ts';
import { DatesOver } from './datesOver.tsx';
import { getPreviewOptions } from './virtualResidentChart.ts';
import { virtualResidentHelpers } from './virtualResidentHelpers.ts';
import { VirtualResidentLightRow } from './virtualResidentLightRow.tsx';
import { getSliderTypes, getTimeValueTagsForSlider } from './virtualResidentSliders.ts';
import type { Timespan, VirtualResidentViewModel } from './virtualResidentViewModel.ts';
import './virtualResident.css';

interface VirtualResidentTimespanControlProps {
  viewModel: VirtualResidentViewModel;
  /** Called with true while the wizard cannot go on. */
  onDataChangeHandler?: (isInvalid: boolean) => void;
  /** Lets the owner look at the view model again. */
  validationCallback?: () => void;
}

/**
 * Ties each part of the day to its fields in the view model and its slider type, so that
 * #partOfDay can draw both. The keys also end the names of the label texts: Morning reads
 * AbstractScenarioVirtualResidentTimespanMorning. With as const the names stay literal types and
 * can index the view model.
 */
const spans = {
  Morning: { span: 'morningTimespan', isEnabled: 'morningTimespanEnabled', slider: 'morningtime' },
  Evening: { span: 'eveningTimespan', isEnabled: 'eveningTimespanEnabled', slider: 'eveningtime' },
} as const;
type PartOfDay = keyof typeof spans;

/** Days, times of day and lamps: a step of the wizard, and what can be changed later. */
export class VirtualResidentTimespanControl extends Component<VirtualResidentTimespanControlProps> {
  /**
   * Reports once before any input, so the owner knows from the start whether the settings are
   * complete.
   */
  override componentDidMount(): void {
    this.#changed();
  }

  /**
   * Has to run after the view model was written, as isIncomplete reads it. An arrow function in a
   * field keeps this bound when it is passed on.
   */
  #changed = (): void => {
    const { viewModel, onDataChangeHandler, validationCallback } = this.props;
    // The viewModel prop stays the same object, so nothing else would make this component draw the
    // new values.
    this.forceUpdate();
    onDataChangeHandler?.(virtualResidentHelpers.isIncomplete(viewModel));
    validationCallback?.();
  };

  #changeSpan(name: 'morningTimespan' | 'eveningTimespan', change: SliderChange): void {
    const { viewModel } = this.props;
    // Goes on only if a bound of that name exists and its value differs. With min stored as 6, a
    // report of min 6 ends here, while 6.25 is saved. An empty span has no bound to match and is
    // left alone.
    const span: Timespan = viewModel[name];
    // A new slider reports where it starts.
    if (!span.some((bound) => bound.name === change.name && bound.value !== change.value)) return;
    // Sets a new array with a copy of the changed bound; the other bound is carried over as it is.
    viewModel[name] = span.map((bound) =>
      bound.name === change.name ? { ...bound, value: change.value } : bound,
    );
    this.#changed();
  }

  #dates(): ReactNode {
    const { viewModel } = this.props;
    const shc = getShc();
    // Without its calendar the unit could not keep to them.
    if (!shc || !getCapabilityByDeviceIdAndCapabilityType(shc.id, 'Calendar')) return null;
    // Builds the picker for either day. The earliest last day is the start of the first day, not
    // its exact moment: if the first day was chosen at 14:00, the same day can still be picked as
    // the last.
    const day = (label: TextTag, name: 'startDate' | 'endDate') => (
      <SectionHeaderWithContent title={coreLocalise(label)}>
        <DatePicker
          label={coreLocalise(label)}
          selected={viewModel[name]}
          // The year does not turn with the month: a last day in the January before would be saved unseen.
          minDate={name === 'endDate' ? viewModel.startDate.startOf('day') : undefined}
          onChange={({ value }) => {
            viewModel.setDay(name, value);
            this.#changed();
          }}
        />
      </SectionHeaderWithContent>
    );
    return (
      <>
        <SwitchSelectBox
          value="dates"
          label={coreLocalise('AbstractScenarioVirtualResident_Dates')}
          checked={viewModel.datesEnabled}
          onChange={({ status }) => {
            // The chosen days are not cleared here when the switch goes off; only the pickers
            // disappear.
            viewModel.datesEnabled = status;
            this.#changed();
          }}
        />
        {viewModel.datesEnabled && (
          <>
            {day('AbstractScenarioVirtualResidentStartDateTag', 'startDate')}
            {day('AbstractScenarioVirtualResidentEndDateTag', 'endDate')}
            {viewModel.areDatesOver && <DatesOver />}
          </>
        )}
      </>
    );
  }

  /**
   * Draws the switch for one part of the day, and its slider only while that is on. Both parts get
   * the same isOverlapping, so each enabled one shows the warning beside its slider, in addition
   * to the one below the section.
   */
  #partOfDay(part: PartOfDay, isOverlapping: boolean): ReactNode {
    const { viewModel } = this.props;
    const { span, isEnabled, slider } = spans[part];
    // The slider counts in hours, so a step of 0.25 is a quarter of an hour. The same value is
    // passed as the margin between the handles. The value tags come from the same settings and
    // therefore fit the range.
    const { min, max, step } = getSliderTypes()[slider];
    const label = coreLocalise(`AbstractScenarioVirtualResidentTimespan${part}`);
    return (
      <>
        <SwitchSelectBox
          value={span}
          label={label}
          checked={viewModel[isEnabled]}
          onChange={({ status }) => {
            viewModel[isEnabled] = status;
            this.#changed();
          }}
        />
        {viewModel[isEnabled] && (
          <>
            {isOverlapping && (
              <ErrorBanner text={coreLocalise('AbstractScenarioHeatingARoomOverlappingDetected')} />
            )}
            <div role="group" aria-label={label}>
              <Slider
                dataObject={viewModel[span]}
                dataObjectSupplied
                propertyName={['min', 'max']}
                sliderType="slider_double"
                range={{ min, max }}
                step={String(step)}
                margin={String(step)}
                valueTags={getTimeValueTagsForSlider(slider)}
                valueTransform={({ original }) => getTimeAndHour(original)}
                onChange={(change) => this.#changeSpan(span, change)}
              />
            </div>
          </>
        )}
      </>
    );
  }

  #lights(): ReactNode {
    const { viewModel } = this.props;
    if (viewModel.lights.length === 0) return null;
    // Goes by id, not by position in the list. After the last lamp is removed, the redraw leaves
    // out the whole section.
    const remove = (id: string): void => {
      viewModel.removeLight(id);
      this.#changed();
    };
    return (
      <SectionHeaderWithContent title={coreLocalise('AbstractScenarioVirtualResident_Lights')}>
        {viewModel.lights.map((light) => (
          <VirtualResidentLightRow key={light.id} light={light} onDelete={() => remove(light.id)} />
        ))}
      </SectionHeaderWithContent>
    );
  }

  override render() {
    const { morningTimespan, eveningTimespan } = this.props.viewModel;
    // Worked out at each render from the current spans, so the warnings come and go while a handle
    // is moved.
    const isOverlapping = virtualResidentHelpers.checkOverlappingTimespans([
      morningTimespan,
      eveningTimespan,
    ]);
    return (
      <>
        {this.#dates()}
        <SectionHeaderWithContent title={coreLocalise('AbstractScenarioVirtualResidentTimespans')}>
          {/* The sliders say the same. */}
          <div aria-hidden>
            <ReportChart options={getPreviewOptions([morningTimespan, eveningTimespan])} />
          </div>
          {this.#partOfDay('Morning', isOverlapping)}
          {this.#partOfDay('Evening', isOverlapping)}
        </SectionHeaderWithContent>
        {isOverlapping && (
          <ErrorBanner
            id="overlappingSectionError"
            text={coreLocalise('AbstractScenarioHeatingARoomEliminateOverlapping')}
          />
        )}
        {this.#lights()}
        <Button
          look="secondary"
          className="choose_lights"
          onClick={() => NavigationHistoryCache.goTo('/virtualResidentLightsPage')}
        >
          {coreLocalise('AbstractScenarioVirtualResident_AddLight')}
        </Button>
      </>
    );
  }
}
