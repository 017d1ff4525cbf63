import { getDayAtHome } from '../../data/domain/shcTimeHelpers.ts';
import type { Dayjs } from '../../data/domain/time.ts';
import type { ScenarioDeviceModel } from '../../rules/model/scenarioModels.ts';
import type { TemplateViewModel } from '../templateViewModel.ts';
import { WizardView } from '../wizardView.ts';
import type { LightDetails } from './lightDetails.ts';

export interface VirtualResidentLight extends ScenarioDeviceModel, Partial<LightDetails> {}

interface Bound {
  name: 'min' | 'max';
  value: number;
}
/** "min" comes first. Empty while the span is switched off. */
export type Timespan = Bound[];

/** Older scenarios may lack a bound. */
export type SwitchOnTime = { name: Bound['name']; value?: number }[];

export const timespan = (min: number, max: number): Timespan => [
  { name: 'min', value: min },
  { name: 'max', value: max },
];

/** Which lamps make the home look lived in, and when. */
export class VirtualResidentViewModel extends WizardView implements TemplateViewModel {
  readonly templateId = 'VirtualResident';
  scenarioId?: string;
  /** In hours. They stay while the span is switched off. */
  chosenMorning = timespan(6, 8);
  chosenEvening = timespan(18, 23);
  morningTimespanEnabled = true;
  eveningTimespanEnabled = true;
  lights: VirtualResidentLight[] = [];
  datesEnabled = false;
  startDate: Dayjs = getDayAtHome();
  endDate: Dayjs = getDayAtHome();
  /** In one span. */
  maxSwitchCount = 1;
  /** How long a lamp stays on, in seconds. */
  switchOnTimeTimespan: SwitchOnTime = timespan(300, 1800);

  constructor() {
    super('SecurityId');
  }

  get morningTimespan(): Timespan {
    return this.morningTimespanEnabled ? this.chosenMorning : [];
  }
  set morningTimespan(span: Timespan) {
    this.chosenMorning = span;
  }
  get eveningTimespan(): Timespan {
    return this.eveningTimespanEnabled ? this.chosenEvening : [];
  }
  set eveningTimespan(span: Timespan) {
    this.chosenEvening = span;
  }

  /** A vacation does not end before it begins: its rule would never run. */
  setDay(name: 'startDate' | 'endDate', day: Dayjs): void {
    this[name] = day;
    if (this.endDate.isBefore(this.startDate, 'day')) this.endDate = this.startDate;
  }

  /** The last day has passed at home: the lamps would never go on. */
  get areDatesOver(): boolean {
    return this.datesEnabled && this.endDate.isBefore(getDayAtHome(), 'day');
  }

  addLights(lights: VirtualResidentLight[]): void {
    this.lights = lights;
  }
  addLight(light: VirtualResidentLight | undefined): void {
    if (light && !this.getLightById(light.id)) this.lights.push(light);
  }
  removeLight(deviceId: string): void {
    this.lights = this.lights.filter(({ id }) => id !== deviceId);
  }
  getLightById(deviceId: string): VirtualResidentLight | undefined {
    return this.lights.find(({ id }) => id === deviceId);
  }

  updateSettings(maxSwitchCount: number, switchOnTime: SwitchOnTime): void {
    this.maxSwitchCount = maxSwitchCount;
    this.switchOnTimeTimespan = switchOnTime;
  }

  /** There is nothing to switch, no time for it, or a stored lamp that a save would leave out. */
  isInvalid(): boolean {
    const hasTime = (this.morningTimespanEnabled || this.eveningTimespanEnabled) && !this.areDatesOver;
    const lacksLight = this.hasUnreadDevices || this.lights.some(({ action }) => !action);
    return !hasTime || this.lights.length === 0 || lacksLight;
  }
}
