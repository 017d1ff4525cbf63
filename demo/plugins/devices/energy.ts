/*
 * Declares the plugin for four meters: electricity, solar, battery storage and water. Each entry
 * is put together by `meter` from one live reading, made by `series`, and a list of reports. The
 * reports start from one of two shared presets, `counted` for amounts that add up and `momentary`
 * for readings of the moment, and override single fields where needed.
 */
import { deviceVocabulary } from '../../../src/config/deviceVocabulary.ts';
import { homeVocabulary } from '../../../src/config/homeVocabulary.ts';
import type { SummaryEntry } from '../../../src/records/pluginRecord.ts';
import type { CustomUnit, ReportDefinition, ReportPeriod } from '../../../src/records/reportRecords.ts';
import { level } from '../parts/capabilities.ts';
import { devicePlugin, type Entry } from '../parts/devicePlugin.ts';
import { curve, metered, type Report } from '../parts/reports.ts';
import { onlyUse } from '../parts/uses.ts';

const { deviceType } = deviceVocabulary;
const { ENERGY, POWER, STORAGE, WATER } = homeVocabulary.utilityDeviceType;
const product = 'EnergyMeter.ORX';

/**
 * The state's name serves as the class too, so renaming a state also changes the class of its
 * capability. `unit` is a key such as 'Watt', which the plugin's `words` turn into 'W', whereas
 * the reports further down get a printed unit such as 'kWh' directly. Values have no decimals
 * unless a number is given.
 */
const series = (
  type: string,
  state: string,
  name: readonly [string, string],
  about: readonly [string, string],
  unit: string,
  decimals = 0,
  summary: Partial<SummaryEntry> = {},
) => level({ type, state, klass: state, name, about, unit, decimals, summary });

/**
 * The uid is made of the product, the type and a fixed version, so a new type needs no further id.
 * Each meter has exactly one capability. `perTariff` lists sensor types and stays undefined if
 * left out; only the electricity meter passes it.
 */
const meter = (
  type: string,
  icon: string,
  use: string,
  name: readonly [string, string],
  capability: ReturnType<typeof level>,
  reports: Report[],
  perTariff?: string[],
): Entry => ({
  uid: `${product}.${type}.1.0`,
  name,
  icon,
  uses: onlyUse('TCEnergyId', use),
  capabilities: [capability],
  reports,
  perTariff,
});

const hours: ReportPeriod[] = ['1hour', '4hour', '24hour', 'week'];
/**
 * Starts at a day, as amounts are compared over long spans. The list for momentary readings starts
 * at an hour and ends at a week.
 */
const years: ReportPeriod[] = ['24hour', 'week', 'month', 'year', 'decade'];
/**
 * Both ways of drawing share the same periods. `DefaultType` has to be one of the kinds listed in
 * `Type`. Reports spread this object into a new one to vary it, so the preset itself stays
 * unchanged.
 */
const counted: Partial<ReportDefinition> = {
  Type: [{ column: { Periods: years } }, { area: { Periods: years } }],
  DefaultType: 'column',
};
const momentary: Partial<ReportDefinition> = { Type: [{ area: { Periods: hours } }], DefaultType: 'area' };

/**
 * Ties a unit to two settings of the device. ('Gas', 'KilowattHours') gives one entry for `usage`
 * and one for `units`, in this order.
 */
const whichMeter = (usage: string, units: string): CustomUnit['ShowWhen'] => [
  { ConfigName: 'usage', Value: usage },
  { ConfigName: 'units', Value: units },
];

/**
 * The solar meter's second report draws two series, whose names 'Generated' and 'UsedMeanwhile'
 * are keys in `words` at the end; rename them in both places. The water meter differs by use: its
 * live reading has one decimal and is tied to the usage 'Water', while its report chooses between
 * cubic metres with three decimals and kilowatt hours with one. In the reports, fields written
 * after a spread preset win over it, so they have to stay behind it.
 */
export const energyMeters = () =>
  devicePlugin({
    withoutIntro: true,
    name: ['Energy meters', 'Energiezähler'],
    product,
    type: 'AddIn',
    category: 'CategoryEnergy',
    devices: [
      meter(
        deviceType.Tessaril,
        'meter',
        'TMeterId',
        ['Electricity meter', 'Stromzähler'],
        series(
          'PowerConsumptionSensor',
          'powerConsumption',
          ['Power', 'Leistung'],
          ['How much electricity is used right now', 'Wie viel Strom gerade verbraucht wird'],
          'Watt',
        ),
        [
          metered(
            'EnergyConsumptionSensor',
            ['Consumption', 'Verbrauch'],
            { Data: ENERGY, Type: 'consumption', SubscriptionName: 'consumption' },
            { vl: 'kWh', cv: '€' },
            counted,
          ),
          // Without a state's name, so that it can be laid over the consumption.
          curve('PowerConsumptionSensor', undefined, ['Power', 'Leistung'], 'W', {
            ...momentary,
            AutoRefresh: 'True',
          }),
        ],
        ['EnergyConsumptionSensor'],
      ),
      meter(
        deviceType.TessarilSolarGenerationMeter,
        'solar',
        'TSolarId',
        ['Solar meter', 'Solarzähler'],
        series(
          'PowerGenerationSensor',
          'powerGeneration',
          ['Solar power', 'Solarleistung'],
          ['How much electricity the sun gives right now', 'Wie viel Strom die Sonne gerade liefert'],
          'Watt',
        ),
        [
          metered(
            'EnergyGenerationSensor',
            ['Yield', 'Ertrag'],
            { Data: ENERGY, Type: 'generation', SubscriptionName: 'generation' },
            { vl: 'kWh' },
            // With a state's name, so that they aren't laid over each other: their values have different decimals.
            { ...counted, StateName: 'energyGeneration' },
          ),
          metered(
            'PowerGenerationSensor',
            ['Solar power', 'Solarleistung'],
            {
              Data: POWER,
              Type: [
                { Type: 'generation', Name: 'Generated' },
                { Type: 'consumption', Name: 'UsedMeanwhile' },
              ],
            },
            { vl: 'W' },
            { ...momentary, StateName: 'powerGeneration', AutoRefresh: 'True' },
          ),
        ],
      ),
      meter(
        deviceType.StorageBasic,
        'battery',
        'TStorageId',
        ['Battery storage', 'Batteriespeicher'],
        series(
          'BatterySensor',
          'stateOfCharge',
          ['Charge', 'Ladung'],
          ['How full the battery storage is', 'Wie voll der Batteriespeicher ist'],
          'Percent',
        ),
        [
          metered(
            'BatterySensor',
            ['Charge', 'Ladung'],
            { Data: STORAGE, SubscriptionName: 'storage' },
            { vl: '%' },
            momentary,
          ),
        ],
      ),
      meter(
        deviceType.Orbelix,
        'water',
        'TWaterMeterId',
        ['Water meter', 'Wasserzähler'],
        series(
          'WaterConsumptionSensor',
          'waterConsumption',
          ['Water', 'Wasser'],
          ['What the water meter counts', 'Was der Wasserzähler zählt'],
          'CubicMetre',
          1,
          {
            ShowWhen: [{ ConfigName: 'usage', Value: 'Water' }],
          },
        ),
        [
          metered(
            'WaterConsumptionSensor',
            ['Consumption', 'Verbrauch'],
            { Data: WATER, SubscriptionName: 'water' },
            { vl: '' },
            {
              ...counted,
              // The same sensor reads both kinds of meters.
              CustomUnits: [
                { Unit: 'CubicMetre', NumberOfDecimals: 3, ShowWhen: whichMeter('Water', 'CubicMetre') },
                { Unit: 'KilowattHours', NumberOfDecimals: 1, ShowWhen: whichMeter('Gas', 'KilowattHours') },
              ],
            },
          ),
        ],
      ),
    ],
    words: {
      Watt: ['W', 'W'],
      CubicMetre: ['m³', 'm³'],
      KilowattHours: ['kWh', 'kWh'],
      Generated: ['Generated', 'Erzeugt'],
      UsedMeanwhile: ['Used meanwhile', 'Gleichzeitig verbraucht'],
    },
  });
