/** What device plug-ins declare about reports, and the histories that these show. */

export type ReportPeriod = '1hour' | '4hour' | '24hour' | 'week' | 'month' | 'year' | 'decade';
export type ReportKind = 'list' | 'area' | 'column' | 'event' | 'gallery';

/** An entry of a device's activity log. */
export interface DeviceActivity {
  eventTime: string;
  /** "true", "21.5", "Auto" */
  dataValue?: string;
  /** The state property. */
  dataName?: string;
  eventType?: string;
  entityId?: string;
}

/** What a meter has counted from a time on. */
export interface UtilityReading {
  ti: string;
  vl: number;
  /** The second value, as a rule the cost. */
  cv?: number;
  /** The tariff, 0 to 2. */
  tt?: number;
}

/** Time in milliseconds, and the value. */
export type ChartPoint = [time: number, value: number];

export interface ReportKindSettings {
  Periods?: ReportPeriod[];
  /** "True": the line goes in steps. */
  ApplySteps?: string;
}

export interface CustomUnit {
  /** Settings of the device's tags; without them the unit holds for all. */
  ShowWhen?: { ConfigName: string; Value: string }[];
  /** Tag of the text. */
  Unit?: string;
  NumberOfDecimals?: number;
}

export interface ReportDefinition {
  /** The capability's type. */
  PropertyType: string;
  /** The state property; the capability's first without it. */
  StateName?: string;
  /** The setting that tells like capabilities of one device apart. */
  DiscriminantName?: string;
  /** Tag of the title. */
  Name?: string;
  /** Each entry holds the settings of one kind. */
  Type?: Partial<Record<ReportKind, ReportKindSettings>>[];
  DefaultType?: ReportKind;
  DefaultPeriod?: ReportPeriod;
  /** Meters only. */
  DataSource?: {
    /** Energy, power, storage or water. */
    Data: string;
    Type?: string | { Type: string; Name: string }[];
    SubscriptionName?: string;
  };
  /** Of a meter's values: "vl" and "cv". */
  Legend?: { PropertyName: string; Unit: string }[];
  CustomUnits?: CustomUnit[];
  /** The unit itself, not a tag. */
  Unit?: string;
  /** Value → tag of the text that stands for it. */
  DisplayValues?: Record<string, string>;
  /** Values that are no numbers are drawn at their place in this list. */
  IndexOfValues?: (string | boolean)[];
  /** Tag of what an event is called, in place of its value. */
  Display?: string;
  HiDisplayValueTag?: string;
  OffDisplayValueTag?: string;
  /** Stands in for the capability's own settings. */
  TempCapabilityConfig?: Record<string, any>;
  DataFunction?: (activities: DeviceActivity[]) => DeviceActivity[];
  AutoRefresh?: string;
  DisableYAxis?: boolean;
}

export interface DeviceReports {
  data?: ReportDefinition[];
  /** The capability type of the report that stands for the device. */
  DefaultPropertyType?: string;
  /** These capability types count per tariff. */
  GroupedProperties?: { PropertyTypes?: string[] };
}
