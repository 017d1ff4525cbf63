/*
 * Works out what a stored rule's expression is worth for a home and the event that started the
 * rule. valueOf walks the tree: some types read a constant, the event, a state or the clock, and
 * others are looked up in the table of functions and applied to the values of their operands.
 */
import type { Home } from './home.ts';
import { idOfLink } from './home.ts';
import { offsetOf, weekdayBit } from './localTime.ts';

/** A part of a stored rule: a constant, a state, a property of the event, or a function over such parts. */
export interface Expression {
  type: string;
  value?: unknown;
  params?: Record<string, Expression>;
}

interface Scene {
  home: Home;
  /** The event that started the rule. */
  properties?: Record<string, unknown>;
}

type Compute = (values: any[]) => unknown;

/** Times may be written with and without milliseconds. */
const order = (value: any) => (/^\d{4}-\d\d-\d\dT/.test(value) ? Date.parse(value) : value);

/** Over the values of the operands, in their order. */
const functions: Record<string, Compute> = {
  // Compared as text too, so 1 equals '1' and true equals 'true'.
  Equal: ([a, b]) => a === b || String(a) === String(b),
  NotEqual: ([a, b]) => String(a) !== String(b),
  // As text, a time ending in '00Z' would sort after the same one ending in '00.000Z'; order makes
  // them equal numbers.
  Greater: ([a, b]) => order(a) > order(b),
  GreaterOrEqual: ([a, b]) => order(a) >= order(b),
  Less: ([a, b]) => order(a) < order(b),
  SmallerOrEqual: ([a, b]) => order(a) <= order(b),
  InBetween: ([value, low, high]) => order(value) >= order(low) && order(value) <= order(high),
  // The operands are already worked out, so nothing is skipped after a false one. Without operands
  // this is true, and Or is false.
  And: (values) => values.every(Boolean),
  Or: (values) => values.some(Boolean),
  Not: ([value]) => !value,
  Max: (values) => Math.max(...values),
  Min: (values) => Math.min(...values),
  Add: (values) => values.reduce((sum, value) => sum + value, 0),
  Subtract: ([a, b]) => a - b,
  Multiply: (values) => values.reduce((product, value) => product * value, 1),
  Divide: ([a, b]) => a / b,
  Modulo: ([a, b]) => a % b,
  Pow: ([a, b]) => a ** b,
  Exp: ([a]) => Math.exp(a),
};

/**
 * Reads the value as it stands, without valueOf: names and links can't be computed.
 */
const constant = (part: Expression | undefined) => String(part?.value ?? '');

export function valueOf({ type, value, params = {} }: Expression, scene: Scene): unknown {
  switch (type) {
    case 'Constant':
      return value;
    case 'GetEventProperty':
      return scene.properties?.[constant(params.eventPropertyName)];
    case 'HasEventProperty':
      return constant(params.eventPropertyName) in (scene.properties ?? {});
    case 'GetEntityStateProperty': {
      const id = idOfLink(constant(params.entityId));
      const { capabilityStates, deviceStates } = scene.home;
      const states = capabilityStates.get(id) ?? deviceStates.get(id);
      return states?.[constant(params.targetPropertyName)]?.value;
    }
    case 'GetCurrentDateTime':
      return new Date().toISOString();
    case 'GetDayOfWeek':
      return weekdayBit(Date.now() + offsetOf(scene.home));
    default: {
      // Own keys only, or a type such as 'toString' would find a method that objects inherit.
      const compute = Object.hasOwn(functions, type) ? functions[type] : undefined;
      if (!compute) return undefined;
      // Operands count by their order in params, not by their names: Subtract takes the second
      // from the first.
      return compute(Object.values(params).map((part) => valueOf(part, scene)));
    }
  }
}
