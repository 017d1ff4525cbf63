// Plug-ins are handed this module whole.

/** `lower` and `upper` bound the digits before the decimal point, `decimals` those behind it. */
export interface NumberPatternOptions {
  digits?: { lower?: number; upper?: number };
  decimals?: number;
  allowNegative?: boolean;
}

export function getRegexPatternForNumber({
  digits,
  decimals,
  allowNegative,
}: NumberPatternOptions = {}): string {
  const sign = allowNegative ? '[-+]?' : '';
  const whole = (digits?.upper ?? 0) > 0 ? `\\d{${digits!.lower ?? 0},${digits!.upper}}` : '\\d+';
  const fraction = decimals ? `(\\.\\d{0,${decimals}})?` : '';
  return `^${sign}${whole}${fraction}$`;
}

/** An empty integer part is no number, whatever the options say. */
export function isNumber(text: string, options: NumberPatternOptions = {}): boolean {
  const digits = options.digits && { ...options.digits, lower: options.digits.lower || 1 };
  return new RegExp(getRegexPatternForNumber({ ...options, digits })).test(text);
}

/** The inclusive form forgives a rounding error of less than 0.1 above the upper bound. */
export const inRange = (value: number, lower: number, upper: number, inclusive = true): boolean =>
  lower <= value && value < (inclusive ? upper + 0.1 : upper);

/** Fills "{name}"; placeholders with other characters than letters are for others to fill. */
export const format = (template: string, values: Record<string, unknown>): string =>
  template.replace(/\{([A-Za-z]+)\}/g, (placeholder, name: string) =>
    Object.hasOwn(values, name) ? String(values[name] ?? '') : placeholder,
  );

const atom = String.raw`[^<>()[\]\\.,;:@"\s]+`;
const emailPattern = new RegExp(
  String.raw`^(?:${atom}(?:\.${atom})*|".+")@(?:\[\d{1,3}(?:\.\d{1,3}){3}\]|(?:[A-Za-z\d-]+\.)+[A-Za-z]{2,})$`,
);
export const validateEmail = (text: string): boolean => emailPattern.test(text);

export const isSerialNumber = (text: string): boolean => /^[\da-f]{2}(?:[:-][\da-f]{2}){5}$/i.test(text);

/** "KLN" of "WenraDevices.ORX.KLN.1.0" */
export const getDeviceTypeFromDeviceUid = (uid: string): string | undefined =>
  /([A-Za-z\d-]{2,})\.\d+\.\d+$/.exec(uid)?.[1];
