import type { SupportedDevice } from '../../../src/records/pluginRecord.ts';
import type { Capability } from './capabilities.ts';
import { core } from './host.ts';
import type { Values } from './ruleParts.ts';

/** How the rule editor shows the value of a behaviour. */
export type ValueText = (values: Values, behaviourId: string | undefined, stored: { value: any }[]) => string;

/** "21.5 °C", "18 and 22 °C" after "is between"; nothing while there is no value. */
export const levelText =
  (state: string, unit: string, decimals: number): ValueText =>
  (values) => {
    const format = new Intl.NumberFormat(core.language, { maximumFractionDigits: decimals });
    const { min, max } = values;
    const numbers = min === undefined || max === undefined ? [values[state] ?? values.value] : [min, max];
    if (numbers.some((value) => typeof value !== 'number')) return '';
    const [low, high = low] = numbers.map((value) => format.format(value));
    const text = numbers.length > 1 ? core.localize('Bounds').replace('#', low).replace('#', high) : low;
    return `${text} ${core.localize(unit)}`;
  };

/** Some are only asked about, others, as e-mails, only act. */
const hasTextFor = ({ interaction, actions, valueText }: Capability, klass: string | undefined): boolean =>
  valueText !== undefined && [interaction, actions].some((each) => each?.CapabilityClass === klass);

type ValueFunctions = Pick<SupportedDevice, 'ScenarioJsValueFunction' | 'PredefinedScenarioJsValueFunction'>;

/** The functions that the app asks for the texts of a kind of device, in its rule editor and in ready-made rules. */
export function valueTexts(capabilities: Capability[]): ValueFunctions {
  const textOf = (klass: string | undefined, ...args: Parameters<ValueText>) =>
    capabilities.find((capability) => hasTextFor(capability, klass))?.valueText?.(...args) ?? '';
  return {
    ScenarioJsValueFunction: (klass, _type, behaviourId, _wording, values, _context, stored) =>
      textOf(klass, values, behaviourId, stored),
    PredefinedScenarioJsValueFunction: (
      { default: values = {} },
      klass,
      _type,
      behaviourId,
      _wording,
      stored,
    ) => textOf(klass, values, behaviourId, stored),
  };
}
