import { isEmptyObject, sortBy } from 'es-toolkit';
import type { ScenarioMetadata } from '../../rules/model/scenario.ts';
import type { ScenarioDeviceModel } from '../../rules/model/scenarioModels.ts';
import type { Tags } from '../../rules/model/tags.ts';
import { newId } from '../../text/uniqueId.ts';
import type { TemplateViewModel } from '../templateViewModel.ts';
import { WizardView } from '../wizardView.ts';
import { type Complexity, heatingRoomHelpers, type TimeControlOption } from './heatingRoomHelpers.ts';

/** The form that sliders edit. */
export interface NamedValue {
  name: string;
  value: any;
}

/** A time in which it is warmer, or cooler, than in between. */
export interface HeatingTimespanOption {
  id: string;
  /** In °C, or one of the markers for "off" and "hi". */
  temperature: NamedValue[];
  /** "min" and "max", in hours. */
  timespan: NamedValue[];
}

/** The plan for a part of the week. */
export interface HeatingTimespan {
  id: string;
  description: string;
  complexity: Complexity;
  baseTemperature: NamedValue[];
  /** In the order in which they were added. */
  options: HeatingTimespanOption[];
  /** Its panel is open. */
  expanded?: boolean;
}

export const valueOf = (values: readonly NamedValue[], name = values[0]?.name): number =>
  Number(values.find((entry) => entry.name === name)?.value ?? 0);

/** When a room is how warm. */
export class HeatingRoomViewModel extends WizardView implements TemplateViewModel {
  readonly templateId = 'HeatingRoom';
  id?: string;
  selectedDevice?: ScenarioDeviceModel;
  readonly timeControlOptions: TimeControlOption[];
  selectedTimeControlOption?: Complexity;
  timespans: HeatingTimespan[] = [];
  /** Of the other divisions that the user has looked at: whoever comes back finds their times. */
  otherPlans: Partial<Record<Complexity, HeatingTimespan[]>> = {};
  /** A part of the stored scenario could not be read: saving would lose it. */
  isUnreadable = false;
  tags: Tags = {};

  constructor(
    selectedDevice?: ScenarioDeviceModel,
    timeControlOptions: TimeControlOption[] = [],
    selectedTimeControlOption?: Complexity,
  ) {
    super('ClimateId');
    this.selectedDevice = selectedDevice;
    this.timeControlOptions = timeControlOptions;
    this.selectedTimeControlOption = selectedTimeControlOption;
  }

  /** The room climate controls to choose from. */
  get devices(): ScenarioDeviceModel[] {
    return heatingRoomHelpers.getDevices();
  }

  static getTemperature(): { base: number; default: number } {
    return { base: 20, default: 21 };
  }
  static getBaseTemperature(value: unknown): NamedValue {
    return { name: 'baseTemperature', value };
  }
  static getDefaultBaseTemperature(): NamedValue {
    return HeatingRoomViewModel.getBaseTemperature(HeatingRoomViewModel.getTemperature().base);
  }
  static getTimespanOptionValue(temperature: unknown, from: number, to: number): HeatingTimespanOption {
    return {
      id: newId(),
      temperature: [{ name: 'temperature', value: temperature }],
      timespan: [
        { name: 'min', value: from },
        { name: 'max', value: to },
      ],
    };
  }
  static getDefaultTimespanOptionValue(): HeatingTimespanOption {
    return HeatingRoomViewModel.getTimespanOptionValue(HeatingRoomViewModel.getTemperature().default, 11, 13);
  }

  /** The times that are no warmer than those in between, by their ids. */
  static getOverlappingTemperatureIds({
    baseTemperature,
    options,
  }: HeatingTimespan): Record<string, { baseTemp: number }> {
    const baseTemp = valueOf(baseTemperature);
    const alike = options.filter(({ temperature }) => valueOf(temperature) === baseTemp);
    return Object.fromEntries(alike.map(({ id }) => [id, { baseTemp }]));
  }

  /** Each with the one that it overlaps with. Times that only touch fit together. */
  static getOverlappingOptionsIds(
    options: readonly HeatingTimespanOption[],
  ): Record<string, { overlap: string }> {
    const overlaps: Record<string, { overlap: string }> = {};
    const spans = sortBy(
      options.map(({ id, timespan }) => ({
        id,
        from: valueOf(timespan, 'min'),
        to: valueOf(timespan, 'max'),
      })),
      ['from'],
    );
    for (const [index, earlier] of spans.entries()) {
      for (const later of spans.slice(index + 1)) {
        if (later.from >= earlier.to) continue;
        overlaps[earlier.id] = { overlap: later.id };
        overlaps[later.id] = { overlap: earlier.id };
      }
    }
    return overlaps;
  }

  get scenarioId(): string | undefined {
    return this.id;
  }

  /** Another division of the week, with the times that it had before. */
  divideWeek(complexity: Complexity, propose: () => HeatingTimespan[]): void {
    if (complexity === this.selectedTimeControlOption) return;
    if (this.selectedTimeControlOption) this.otherPlans[this.selectedTimeControlOption] = this.timespans;
    this.selectedTimeControlOption = complexity;
    this.timespans = this.otherPlans[complexity] ?? propose();
  }

  setMetadata(metadata: ScenarioMetadata): void {
    this.metadata = metadata;
  }

  deleteOptionFromTimespan(timespanId: string, optionId: string): HeatingTimespan[] {
    return this.updateOptions(timespanId, (options) => options.filter(({ id }) => id !== optionId));
  }

  addNewOptionToTimespan(
    timespanId: string,
    option = HeatingRoomViewModel.getDefaultTimespanOptionValue(),
  ): HeatingTimespan[] {
    return this.updateOptions(timespanId, (options) => [...options, option]);
  }

  updateOptions(
    timespanId: string,
    change: (options: HeatingTimespanOption[]) => HeatingTimespanOption[],
  ): HeatingTimespan[] {
    const timespan = this.timespans.find(({ id }) => id === timespanId);
    return timespan
      ? this.updateTimespan({ ...timespan, options: change(timespan.options) })
      : this.timespans;
  }

  updateTimespan(timespan: HeatingTimespan): HeatingTimespan[] {
    this.timespans = this.timespans.map((known) => (known.id === timespan.id ? timespan : known));
    return this.timespans;
  }

  haveOverlappingTimespans(): boolean {
    return this.timespans.some(
      ({ options }) => !isEmptyObject(HeatingRoomViewModel.getOverlappingOptionsIds(options)),
    );
  }
  haveOverlappingTemperatures(): boolean {
    return this.timespans.some(
      (timespan) => !isEmptyObject(HeatingRoomViewModel.getOverlappingTemperatureIds(timespan)),
    );
  }

  haveConflictingTimes(): boolean {
    return this.haveOverlappingTimespans() || this.haveOverlappingTemperatures();
  }

  /** Without its room a stored plan would be written without temperatures. */
  isInvalid(): boolean {
    return this.isUnreadable || (this.isInEditMode && !this.selectedDevice) || this.haveConflictingTimes();
  }
  setIsInvalid(isInvalid: boolean): void {
    this.isUnreadable = isInvalid;
  }

  showLocationControl(): boolean {
    return true;
  }
  getLocationName(): string {
    return this.selectedDevice?.locationName ?? '';
  }
  getLocations(): ScenarioDeviceModel[] {
    return this.devices;
  }
  getSelectedLocations(): ScenarioDeviceModel | undefined {
    return this.selectedDevice;
  }
  setSelectedLocations({ device }: { device: ScenarioDeviceModel }): void {
    const [former, present] = [this.selectedDevice, device].map(heatingRoomHelpers.getProposedTexts);
    // What the user has written stays.
    for (const field of ['name', 'description'] as const)
      if (this.metadata[field] === former![field]) this.metadata[field] = present![field];
    this.selectedDevice = device;
  }
}
