import { deviceVocabulary } from '../../../src/config/deviceVocabulary.ts';
import { level } from '../parts/capabilities.ts';
import { devicePlugin } from '../parts/devicePlugin.ts';
import { typeCategories } from '../parts/uses.ts';

const { deviceType } = deviceVocabulary;
const product = 'EnergyMeter.ORX';

const series = (type: string, state: string, name: readonly [string, string], unit: string, decimals = 0) =>
  level({ type, state, klass: state, name, unit, decimals });

const meter = (
  type: string,
  name: readonly [string, string],
  ...capabilities: ReturnType<typeof level>[]
) => ({
  uid: `${product}.${type}.1.0`,
  name,
  icon: type === deviceType.StorageBasic ? 'battery' : type === deviceType.Orbelix ? 'water' : 'meter',
  uses: typeCategories('TCEnergyId'),
  capabilities,
});

export const energyMeters = devicePlugin({
  name: ['Energy meters', 'Energiezähler'],
  product,
  type: 'AddIn',
  category: 'CategoryEnergy',
  devices: [
    meter(
      deviceType.Tessaril,
      ['Electricity meter', 'Stromzähler'],
      series('EnergyConsumptionSensor', 'powerConsumption', ['Power', 'Leistung'], 'Watt'),
    ),
    meter(
      deviceType.TessarilSolarGenerationMeter,
      ['Solar meter', 'Solarzähler'],
      series('EnergyGenerationSensor', 'powerGeneration', ['Solar power', 'Solarleistung'], 'Watt'),
    ),
    meter(
      deviceType.StorageBasic,
      ['Battery storage', 'Batteriespeicher'],
      series('BatterySensor', 'stateOfCharge', ['Charge', 'Ladung'], 'Percent'),
    ),
    meter(
      deviceType.Orbelix,
      ['Water meter', 'Wasserzähler'],
      series('WaterConsumptionSensor', 'waterConsumption', ['Water', 'Wasser'], 'CubicMetre', 1),
    ),
  ],
  words: { Watt: ['W', 'W'], CubicMetre: ['m³', 'm³'] },
});
