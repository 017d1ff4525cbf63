import { cloneDeep, difference, mapValues, union } from 'es-toolkit';
import { log } from '../../log/log.ts';
import { flag, list, map, object, type Reader, record, text } from '../../records/readRecords.ts';
import { systemActions } from '../stores/actionSets.ts';
import { KeyPartitionTable } from './keyPartitionTable.ts';

export interface CategoryOptions {
  /** Id of a camera device. */
  DefaultCamera?: string;
  ReportDeviceId?: string;
  ShowDevices?: string[];
  ShowScenarios?: string[];
  Status?: CategoryStatus;
  Visibility?: boolean;
  Index?: number;
}
export interface CategoryStatus {
  StatusOption?: string;
  [option: string]: any;
}
export interface CategoryTips {
  CurrentTip: number;
  DisplayCounter: number;
}

type ByCategory<T> = Record<string, T>;
/**
 * Ids of devices or rules. What is in neither list has come since, and is shown. Older choices have the first list only,
 * and older apps read no other.
 */
export type Shown = { Show: string[]; Hide?: string[] };
export type CategoryOrder = ByCategory<{ Visibility?: boolean; Index?: number }>;
type StoredMapReader = (key: string, fallback: CategoryOrder) => CategoryOrder | undefined;

const readOrder = map(record<CategoryOrder[string]>({ Visibility: flag }));
const readCamera = record<{ Id: string | undefined }>({ Id: text });
const readReport = record<{ DeviceId: string | undefined }>({ DeviceId: text });
const readShown = record<Shown>({ Show: list(text), Hide: list(text) }, 'Show');
const allOf = (Show: string[] = []): Shown => ({ Show, Hide: [] });
const readStatus = record<CategoryStatus>({ StatusOption: text, DeviceId: text });

/**
 * An entry of the user storage that holds a record as JSON text; nothing when it is absent or unreadable. Other apps and
 * older ones write there, too, and some in a form of their own.
 */
export function readStoredJson<T>(
  key: string,
  partition: string,
  read: Reader<T> = object as Reader<T>,
): T | undefined {
  const json = KeyPartitionTable.get(key, partition);
  if (!json) return undefined;
  try {
    return read(JSON.parse(json));
  } catch (error) {
    log.error('[Userstorage] Parse error', error);
    return undefined;
  }
}

/**
 * The home page options of the user, kept in the user storage: reads are current, writes are uploaded soon. Give only
 * the categories that changed, for another phone may have changed the others. The order of all is one entry: give it
 * whole.
 */
export class Homepage {
  readonly allCategories: readonly string[];
  readonly getDataFromUserStorageKey: StoredMapReader;
  defaultOptions: ByCategory<CategoryOptions> = {};

  constructor(allCategories: readonly string[], getDataFromUserStorageKey: StoredMapReader) {
    this.allCategories = allCategories;
    this.getDataFromUserStorageKey = getDataFromUserStorageKey;
    this.clearDefault();
  }

  /** The defaults before any home is known. */
  clearDefault(): void {
    this.defaultOptions = Object.fromEntries(
      this.allCategories.map((id, Index) => [
        id,
        { ShowDevices: [], ShowScenarios: [], Status: {}, Index } satisfies CategoryOptions,
      ]),
    );
  }

  setDefault(options: ByCategory<CategoryOptions>): void {
    Object.assign(this.defaultOptions, options);
  }

  get userDataVersion(): number {
    return Number(KeyPartitionTable.get('UserData', 'Version')) || 0;
  }
  set userDataVersion(version: number) {
    KeyPartitionTable.set('UserData', 'Version', String(version));
  }

  get dataStructureVersion(): string {
    return KeyPartitionTable.get('Version', 'DataStructure') ?? '0';
  }
  set dataStructureVersion(version: string) {
    KeyPartitionTable.set('Version', 'DataStructure', version);
    systemActions.updateUserStorage();
  }

  get categoryTips(): CategoryTips {
    return { CurrentTip: 0, DisplayCounter: 0, ...readStoredJson<CategoryTips>('Guidance', 'Tips') };
  }
  /** Counting displays is not worth an upload of its own. */
  set categoryTips(tips: CategoryTips) {
    KeyPartitionTable.set('Guidance', 'Tips', JSON.stringify(tips));
    if (tips.DisplayCounter === 0) systemActions.updateUserStorage();
  }

  /** What is stored, not filled up with the defaults. */
  get categoryOrderAndVisibility(): CategoryOrder {
    const fallback = mapValues(this.#defaults(), ({ Visibility, Index }) => ({ Visibility, Index }));
    const stored = readOrder(this.getDataFromUserStorageKey('CategoryOrderAndVisibility', fallback)) ?? {};
    return Object.fromEntries(
      Object.entries(stored).map(([id, entry], position) => [
        id,
        'Index' in entry ? entry : { ...entry, Index: position },
      ]),
    );
  }
  set categoryOrderAndVisibility(order: CategoryOrder) {
    KeyPartitionTable.set('CategoryOrderAndVisibility', 'Category', JSON.stringify(order));
    systemActions.updateUserStorage();
  }

  get defaultCamera(): ByCategory<{ Id: string | undefined }> {
    return this.#read('DefaultCamera', readCamera, ({ DefaultCamera }) => ({ Id: DefaultCamera }));
  }
  set defaultCamera(cameras: ByCategory<{ Id: string | undefined }>) {
    this.#write('DefaultCamera', cameras);
  }

  get categoryReport(): ByCategory<{ DeviceId: string | undefined }> {
    return this.#read('DefaultCategoryReport', readReport, ({ ReportDeviceId }) => ({
      DeviceId: ReportDeviceId,
    }));
  }
  set categoryReport(reports: ByCategory<{ DeviceId: string | undefined }>) {
    this.#write('DefaultCategoryReport', reports);
  }

  /** What is stored. `categoryOptions` adds what has come since. */
  get deviceVisibility(): ByCategory<Shown> {
    return this.#read('HomepageDeviceVisibility', readShown, ({ ShowDevices }) => allOf(ShowDevices));
  }
  set deviceVisibility(devices: ByCategory<Shown>) {
    this.#write('HomepageDeviceVisibility', devices);
  }

  get scenarioVisibility(): ByCategory<Shown> {
    return this.#read('HomepageScenarioVisibility', readShown, ({ ShowScenarios }) => allOf(ShowScenarios));
  }
  set scenarioVisibility(scenarios: ByCategory<Shown>) {
    this.#write('HomepageScenarioVisibility', scenarios);
  }

  get categoryStatus(): ByCategory<CategoryStatus> {
    return this.#read('CategoryStatus', readStatus, ({ Status }) => Status ?? {});
  }
  set categoryStatus(status: ByCategory<CategoryStatus>) {
    this.#write('CategoryStatus', status);
  }

  /** For showing. A hidden category reads as its default visibility: never write back what was read here. */
  get categoryOptions(): ByCategory<Required<CategoryOptions>> {
    const cameras = this.defaultCamera;
    const reports = this.categoryReport;
    const devices = this.deviceVisibility;
    const scenarios = this.scenarioVisibility;
    const status = this.categoryStatus;
    const order = this.categoryOrderAndVisibility;
    const shownOf = ({ Show, Hide }: Shown, known: string[] = []) =>
      Hide ? union(Show, difference(known, Hide)) : Show;
    return mapValues(this.#defaults(), (defaults, id) => {
      const stored: CategoryOptions = {
        DefaultCamera: cameras[id]?.Id,
        ReportDeviceId: reports[id]?.DeviceId,
        ShowDevices: shownOf(devices[id]!, defaults.ShowDevices),
        ShowScenarios: shownOf(scenarios[id]!, defaults.ShowScenarios),
        Status: status[id],
        Visibility: order[id]?.Visibility,
        Index: order[id]?.Index,
      };
      // An empty report device is a choice, too.
      const isGiven = (value: unknown, option: string) =>
        value || value === 0 || (value === '' && option === 'ReportDeviceId');
      return mapValues(stored as Required<CategoryOptions>, (value, option) =>
        isGiven(value, option) ? value : defaults[option],
      ) as Required<CategoryOptions>;
    });
  }
  set categoryOptions(options: ByCategory<CategoryOptions>) {
    const given = Object.keys(this.defaultOptions).filter((id) => options[id]);
    const each = <T>(convert: (category: CategoryOptions) => T): ByCategory<T> =>
      Object.fromEntries(given.map((id) => [id, convert(options[id]!)]));
    this.scenarioVisibility = each(({ ShowScenarios }) => ({ Show: ShowScenarios! }));
    this.deviceVisibility = each(({ ShowDevices }) => ({ Show: ShowDevices! }));
    this.categoryStatus = each(({ Status }) => Status ?? {});
    this.categoryReport = each(({ ReportDeviceId }) => ({ DeviceId: ReportDeviceId }));
    this.defaultCamera = each(({ DefaultCamera }) => ({ Id: DefaultCamera }));
    this.categoryOrderAndVisibility = {
      ...this.categoryOrderAndVisibility,
      ...each(({ Visibility, Index }) => ({ Visibility, Index })),
    };
  }

  /** Also of categories that only their plug-ins know. Copies: the lists that are read get changed in place. */
  #defaults(): ByCategory<CategoryOptions> {
    return cloneDeep(this.defaultOptions);
  }

  #read<T>(partition: string, read: Reader<T>, fallback: (options: CategoryOptions) => T): ByCategory<T> {
    return mapValues(
      this.#defaults(),
      (options, id) => readStoredJson(id, partition, read) ?? fallback(options),
    );
  }

  #write(partition: string, entries: ByCategory<unknown>): void {
    for (const [id, entry] of Object.entries(entries)) {
      KeyPartitionTable.set(id, partition, JSON.stringify(entry));
    }
    systemActions.updateUserStorage();
  }
}
