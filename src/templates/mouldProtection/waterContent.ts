/*
 * Builds an equation tree that compares the water content of the air at two places. Nothing is
 * calculated from readings here: the tree consists of nested plain objects that refer to sensors
 * by capability id. Small helpers make the nodes, `getWaterContent` joins them into the formula
 * for one place, and `isDrierOutside` combines four variants of the comparison, one for each
 * pairing of temperatures above zero or not.
 */
import type { EquationPart } from '../../records/ruleRecords.ts';
import { createDependentEquationPart } from '../../rules/stored/equationPartBuilders.ts';
import { createConstantParameter as constant } from '../../rules/stored/ruleParameterBuilders.ts';

// The central unit works these out by itself whenever a sensor reports something.

/** The capabilities that measure the air of one place. */
export interface AirSensors {
  temperatureId: string;
  humidityId: string;
}

const apply = (type: string, params: Record<string, EquationPart>): EquationPart => ({ type, params });

/**
 * Names the factors by position, from 1: `multiply(a, b)` gives `factor_1: a` and `factor_2: b`.
 */
const multiply = (...factors: EquationPart[]): EquationPart =>
  apply('Multiply', Object.fromEntries(factors.map((factor, index) => [`factor_${index + 1}`, factor])));
const divide = (dividend: EquationPart, divisor: EquationPart) => apply('Divide', { dividend, divisor });
const subtract = (minuend: EquationPart, subtrahend: EquationPart) =>
  apply('Subtract', { minuend, subtrahend });
const power = (base: EquationPart, exponent: number) => apply('Pow', { base, exponent: constant(exponent) });

const temperatureOf = ({ temperatureId }: AirSensors): EquationPart =>
  createDependentEquationPart('temperature', temperatureId);

/** How the pressure of saturated vapour follows the temperature: terms of a polynomial in the exponent of e. */
type VapourTerms = (temperature: EquationPart) => EquationPart[];

/**
 * Takes the coefficients first and the temperature later. At 0 degrees all terms but `k0` vanish,
 * so the exponent is nearly 0 and the saturation in `getWaterContent` nearly 611.
 */
const terms =
  (k0: number, k1: number, k2: number, k3: number): VapourTerms =>
  (temperature) => [
    constant(k0),
    multiply(temperature, constant(k1)),
    multiply(constant(k2), power(temperature, 2)),
    multiply(constant(k3), power(temperature, 3)),
    multiply(constant(0), power(temperature, 4)),
  ];

const overWater = terms(-0.000191275, 0.07258, -0.0002939, 0.000001);
const overIce = terms(-0.000490997, 0.08183, -0.0005553, -0.00002228);

/** The same curve, with coefficients too small to be written as plain numbers. */
const overWaterInFull: VapourTerms = (temperature) => {
  // Gives two factors to spread into `multiply`: `scaled(7.258, -2)` stands for 7.258 × 10^-2 =
  // 0.07258, the coefficient that `overWater` has too.
  const scaled = (mantissa: number, exponent: number) => [constant(mantissa), power(constant(10), exponent)];
  return [
    multiply(...scaled(-1.91275, -4)),
    multiply(...scaled(7.258, -2), temperature),
    multiply(...scaled(-2.939, -4), power(temperature, 2)),
    multiply(...scaled(9.841, -7), power(temperature, 3)),
    multiply(...scaled(-1.92, -9), power(temperature, 4)),
  ];
};

/** Grams of water in a kilogram of dry air. */
function getWaterContent(air: AirSensors, vapourTerms: VapourTerms): EquationPart {
  const sum = vapourTerms(temperatureOf(air)).map((term, index) => [`term_${index + 1}`, term]);
  const saturation = multiply(
    constant(611),
    apply('Exp', { exponent: apply('Add', Object.fromEntries(sum)) }),
  );
  const humidity = divide(createDependentEquationPart('humidity', air.humidityId), constant(100));
  // At 20 degrees and 50 % with `overWater`, the terms add up to about 1.342, saturation is 611 ×
  // e^1.342 ≈ 2338, and 1000 × 0.6222 × 0.5 / (100000 / 2338 − 0.5) gives about 7.4 grams.
  return multiply(
    constant(1000),
    divide(multiply(constant(0.6222), humidity), subtract(divide(constant(100_000), saturation), humidity)),
  );
}

const isWetterBy = (grams: number, wet: EquationPart, dry: EquationPart): EquationPart =>
  apply('GreaterOrEqual', { leftOp: subtract(wet, dry), rightOp: constant(grams) });

type Comparison = 'Greater' | 'SmallerOrEqual';

/**
 * Zero itself belongs to `SmallerOrEqual`, so the two comparisons split the temperatures without
 * gap or overlap.
 */
const compareWithFreezing = (type: Comparison, air: AirSensors): EquationPart => ({
  type,
  params: { leftOp: temperatureOf(air), rightOp: constant(0) },
});

/** True when fresh air would dry the room. */
export function isDrierOutside(inside: AirSensors, outside: AirSensors): EquationPart {
  // The comparisons must fit the terms passed beside them, since they decide when a variant can
  // hold. A difference of exactly 0.3 grams is enough.
  const when = (
    insideIs: Comparison,
    outsideIs: Comparison,
    insideTerms: VapourTerms,
    outsideTerms: VapourTerms,
  ): EquationPart => ({
    type: 'And',
    params: {
      operand_1: compareWithFreezing(insideIs, inside),
      operand_2: compareWithFreezing(outsideIs, outside),
      operand_3: isWetterBy(
        0.3,
        getWaterContent(inside, insideTerms),
        getWaterContent(outside, outsideTerms),
      ),
    },
  });
  // The temperature limits of just one variant can hold at a time: 20 inside and -5 outside leaves
  // `operand_4`, with water terms inside and ice terms outside.
  return {
    type: 'Or',
    params: {
      operand_1: when('Greater', 'Greater', overWater, overWater),
      operand_2: when('SmallerOrEqual', 'SmallerOrEqual', overIce, overIce),
      operand_3: when('SmallerOrEqual', 'Greater', overIce, overWaterInFull),
      operand_4: when('Greater', 'SmallerOrEqual', overWater, overIce),
    },
  };
}
