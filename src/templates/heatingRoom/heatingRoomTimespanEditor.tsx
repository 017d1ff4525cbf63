/*
 * Edits the plan for one part of the week: its times, their temperatures and the base temperature
 * in between. The plan belongs to the parent, and a slider change goes up as a complete new plan
 * through updateTimespan. Between two drawings a private copy collects the changes, so that
 * several reports in a row don't undo each other. Adding and deleting times is left to the parent,
 * which gets only the ids. Conflicts are worked out anew from the props at each drawing and shown
 * next to the time they concern.
 */
import { Component, type ReactNode } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import {
  getSliderRangeFromVrccTemperatureConfig,
  getSliderValueTagsFromVrccTemperatureConfig,
} from '../../data/domain/vrccTemperature.ts';
import { ReportChart } from '../../reports/chart/reportChart.tsx';
import type { ScenarioDeviceModel } from '../../rules/model/scenarioModels.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { classes } from '../../ui/classes.ts';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import { MainContentWithSides } from '../../ui/pages/pageElements.tsx';
import { Slider, type SliderChange } from '../../ui/sliders/slider.tsx';
import type { SliderRange } from '../../ui/sliders/sliderValues.ts';
import { SvgButton } from '../../ui/svgButton.tsx';
import { getTimeAndHour } from '../hoursOfDay.ts';
import { heatingRoomChartOptions } from './heatingRoomChartOptions.ts';
import { clampTemperature, getTemperatureConfig } from './heatingRoomTemperatures.ts';
import {
  HeatingRoomViewModel,
  type HeatingTimespan,
  type HeatingTimespanOption,
  type NamedValue,
} from './heatingRoomViewModel.ts';
import './heatingRoomTimespanEditor.css';

const { heatingRoomTime, vrccSliderOptions } = staticConfig.generalStatic;
/**
 * Both the time sliders and the temperature sliders move by this step, so a new value affects
 * hours and degrees alike.
 */
const { step } = vrccSliderOptions;

/**
 * updateTimespan receives the whole plan, not just the part that changed, and the parent is
 * expected to hand the result back as the timespan prop.
 */
export interface HeatingRoomTimespanEditorProps {
  timespan: HeatingTimespan;
  selectedDevice?: ScenarioDeviceModel;
  updateTimespan: (timespan: HeatingTimespan) => void;
  onNewTimespanClick: (timespanId: string) => void;
  onDeleteTimespanClick: (timespanId: string, optionId: string) => void;
}

/**
 * Returns a new list and leaves the old one untouched. The entry is found by its name: a change of
 * "max" to 14 turns 11 to 13 into 11 to 14 and keeps "min". A name that isn't in the list changes
 * nothing.
 */
const changed = (values: readonly NamedValue[], { name, value }: SliderChange): NamedValue[] =>
  values.map((entry) => (entry.name === name ? { name, value } : entry));

/** The plan for one part of the week. */
export class HeatingRoomTimespanEditor extends Component<HeatingRoomTimespanEditorProps> {
  /** New sliders all report their values before the next drawing: each change builds on the one before. */
  #latest = this.props.timespan;

  /**
   * The copy is replaced before the parent is told. If one slider reports a temperature and
   * another the base temperature before the next drawing, the second call spreads a plan that
   * already holds the first change. Starting from the props instead would lose it.
   */
  #update(change: Partial<HeatingTimespan>): void {
    this.#latest = { ...this.#latest, ...change };
    this.props.updateTimespan(this.#latest);
  }

  /**
   * The callback gets the option as it is in the latest copy, not as it was drawn, and returns
   * only the fields to replace. This way a new temperature doesn't bring back an older time.
   * Options with other ids are passed on as they are.
   */
  #updateOption(optionId: string, change: (option: HeatingTimespanOption) => Partial<HeatingTimespanOption>) {
    const options = this.#latest.options.map((option) =>
      option.id === optionId ? { ...option, ...change(option) } : option,
    );
    this.#update({ options });
  }

  /**
   * The value is turned into a number first, since the clamping compares it strictly with the
   * markers: a text would never equal one. The other fields of the change stay as they came.
   */
  #clamped({ value, ...change }: SliderChange): SliderChange {
    const config = getTemperatureConfig(this.props.selectedDevice);
    return { ...change, value: clampTemperature(Number(value), config) };
  }

  /**
   * The list must have at least one entry, because the name of the first tells the slider which
   * value to edit. Range and words come from the same configuration as the clamping, so they
   * follow the selected room together.
   */
  #temperatureSlider(values: NamedValue[], onChange: (change: SliderChange) => void): ReactNode {
    const config = getTemperatureConfig(this.props.selectedDevice);
    return (
      <Slider
        dataObject={values}
        dataObjectSupplied
        propertyName={values[0]!.name}
        sliderType="with_bg"
        colorType="temperature"
        displayName={coreLocalise('Temperature')}
        unit="°C"
        range={getSliderRangeFromVrccTemperatureConfig(config) as SliderRange}
        step={step}
        valueTags={getSliderValueTagsFromVrccTemperatureConfig(config)}
        onChange={(change) => onChange(this.#clamped(change))}
      />
    );
  }

  #option({ id, timespan, temperature }: HeatingTimespanOption, index: number): ReactNode {
    const { timespan: day, onDeleteTimespanClick } = this.props;
    // Both sides of a conflict are in the record, so both show the banner. Times of 11 to 13 and
    // 12 to 14 mark each other, while 11 to 13 and 13 to 15 don't.
    const overlaps = id in HeatingRoomViewModel.getOverlappingOptionsIds(day.options);
    const isLikeBase = id in HeatingRoomViewModel.getOverlappingTemperatureIds(day);
    // The number is the position in the list, not part of the option. Once the second of three
    // times is deleted, the third is called 2.
    const name = `${coreLocalise('AbstractScenarioTimeSpanTag')} ${index + 1}`;
    // The last remaining time has no delete button, which keeps the user from emptying the list
    // here.
    const remove = day.options.length > 1 && (
      <SvgButton
        icon="delete"
        alt={`${coreLocalise('SvgAlt_ButtonDelete')}: ${name}`}
        onClick={() => onDeleteTimespanClick(day.id, id)}
      />
    );
    return (
      <section key={id} className="heating_period" role="group" aria-label={name}>
        <MainContentWithSides action={remove}>
          <h3>{name}</h3>
        </MainContentWithSides>
        {overlaps && <ErrorBanner text={coreLocalise('AbstractScenarioHeatingARoomOverlappingDetected')} />}
        <Slider
          dataObject={timespan}
          dataObjectSupplied
          propertyName={timespan.map((each) => each.name)}
          sliderType="slider_double"
          range={{ min: heatingRoomTime.min, max: heatingRoomTime.max }}
          step={step}
          valueTags={heatingRoomChartOptions.getTimeValueTagsForSlider()}
          valueTransform={({ original }) => getTimeAndHour(original)}
          onChange={(change) =>
            this.#updateOption(id, (option) => ({ timespan: changed(option.timespan, change) }))
          }
        />
        {isLikeBase && (
          <ErrorBanner text={coreLocalise('AbstractScenarioHeatingARoomSameAsBaseTemperature')} />
        )}
        <div className={classes(isLikeBase && 'error')}>
          {this.#temperatureSlider(temperature, (change) =>
            this.#updateOption(id, (option) => ({ temperature: changed(option.temperature, change) })),
          )}
        </div>
      </section>
    );
  }

  override render() {
    const { timespan, selectedDevice, onNewTimespanClick } = this.props;
    // From here on the props count again. Without this, a time that the parent has just added or
    // deleted would be missing or come back with the next slider change, as the copy would still
    // hold the old options.
    this.#latest = timespan;
    return (
      <>
        {/* The sliders say the same. */}
        <div aria-hidden>
          <ReportChart options={heatingRoomChartOptions.getOptions(timespan, selectedDevice)!} />
        </div>
        {timespan.options.map((option, index) => this.#option(option, index))}
        <Button look="secondary" onClick={() => onNewTimespanClick(timespan.id)}>
          {coreLocalise('AbstractScenarioAddNewTimespanTag')}
        </Button>
        <section
          className="heating_period"
          role="group"
          aria-label={coreLocalise('AbstractScenarioBaseTemperatureTag')}
        >
          <h3>{coreLocalise('AbstractScenarioBaseTemperatureTag')}</h3>
          {this.#temperatureSlider(timespan.baseTemperature, (change) =>
            this.#update({ baseTemperature: changed(this.#latest.baseTemperature, change) }),
          )}
        </section>
      </>
    );
  }
}
