/*
 * Holds what the heating plan knows about dividing the week, along with lookups of rooms, texts
 * and capabilities. One table of week parts links an option's id, its complexity, its days as a
 * bit mask and its text; the functions search it in either direction. Saving goes from id to mask,
 * and reading a stored rule goes from mask back to id and complexity.
 */
import type { TextTag } from '../../config/laterTexts.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import { getAllVrccs, getThermostatDeviceTypeFilter } from '../../data/domain/deviceHelpers.ts';
import { log } from '../../log/log.ts';
import { ScenarioCapabilityType } from '../../rules/model/scenarioCapabilityType.ts';
import { createScenarioDeviceModel } from '../../rules/model/scenarioModelBuilders.ts';
import type { CapabilityModel, ScenarioDeviceModel } from '../../rules/model/scenarioModels.ts';
import { getSupportedDevicesScenarioThenCapabilities } from '../../rules/offer/thenCapabilityHelpers.ts';
import { getSupportedDevicesScenarioWhenCapabilities } from '../../rules/offer/whenCapabilityHelpers.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { byName } from '../../text/nameOrder.ts';

const { heatingRoomOptions, TEMPLATE_BASE_TEMPERATURE_ID } = staticConfig.generalStatic;
/**
 * The order matters: a day's index is the number of its bit, and the slices below take the first
 * five as working days and the rest as the weekend.
 */
const { AllDays } = heatingRoomOptions;

/** How finely the week is divided. */
export type Complexity = 'Simple' | 'Medium' | 'Advanced';

export interface TimeControlOption {
  id: Complexity;
  name: string;
  description: string;
}

/** A part of the week with a plan of its own. */
export interface DayOption {
  id: string;
  description: string;
}

/**
 * No two parts share a mask, so a stored mask alone tells both the part and the complexity.
 */
interface WeekPart {
  id: string;
  complexity: Complexity;
  /** One bit for each day; Monday is the first. */
  mask: number;
  tag: TextTag;
}

type Day = (typeof AllDays)[number];

/**
 * Saturday and Sunday have the indexes 5 and 6, so together they give 32 + 64 = 96.
 */
const maskOf = (days: readonly Day[]): number =>
  days.reduce((mask, day) => mask | (1 << AllDays.indexOf(day)), 0);

/**
 * Options are filtered from this table without sorting, so its order is also the order in which
 * they are offered.
 */
const weekParts: WeekPart[] = [
  {
    id: 'Everyday',
    complexity: 'Simple',
    mask: maskOf(AllDays),
    tag: 'AbstractScenarioHeatingRoomEveryday',
  },
  {
    id: 'MondayToFriday',
    complexity: 'Medium',
    mask: maskOf(AllDays.slice(0, 5)),
    tag: 'AbstractScenarioHeatingRoomMondayToFriday',
  },
  {
    id: 'OnWeekends',
    complexity: 'Medium',
    mask: maskOf(AllDays.slice(5)),
    tag: 'AbstractScenarioHeatingRoomWeekends',
  },
  ...AllDays.map((day): WeekPart => ({
    id: day,
    complexity: 'Advanced',
    mask: maskOf([day]),
    tag: `Calendar${day}Tag`,
  })),
];

export const heatingRoomHelpers = {
  /** The climate controls of rooms that have a thermostat. */
  getDevices: (): ScenarioDeviceModel[] =>
    createScenarioDeviceModel(getAllVrccs(getThermostatDeviceTypeFilter())).toSorted(
      byName(({ label }) => label),
    ),

  /** What a plan is called unless the user has a better name. */
  getProposedTexts(room: ScenarioDeviceModel | undefined): { name: string; description: string } {
    // Without a room both texts are empty. A room without a location name gets the bare text, with
    // no space at its end.
    const forRoom = (tag: TextTag) =>
      room ? [coreLocalise(tag), room.locationName].filter(Boolean).join(' ') : '';
    return {
      name: forRoom('AbstractScenarioHeatingRoomScenarioName'),
      description: forRoom('AbstractScenarioHeatingRoomScenarioDescription'),
    };
  },

  // Texts are looked up at each call rather than once when the module loads. The ids have to match
  // the complexities in the table above.
  getTimeControlOptions: (): TimeControlOption[] => [
    {
      id: 'Simple',
      name: coreLocalise('AbstractScenarioHeatingRoomSimpleTag'),
      description: coreLocalise('AbstractScenarioComplexitySimpleDescription'),
    },
    {
      id: 'Medium',
      name: coreLocalise('AbstractScenarioHeatingRoomMediumTag'),
      description: coreLocalise('AbstractScenarioComplexityMediumDescription'),
    },
    {
      id: 'Advanced',
      name: coreLocalise('AbstractScenarioHeatingRoomAdvancedTag'),
      description: coreLocalise('AbstractScenarioComplexityComplexDescription'),
    },
  ],

  // An unknown id gives 0, a mask without any day.
  getDayOfWeekFromOption: (optionId: string): number =>
    weekParts.find(({ id }) => id === optionId)?.mask ?? 0,

  getComplexityAndOptionsFromDay(
    dayOfWeek: number,
  ): { complexity: Complexity; options: DayOption[] } | undefined {
    // Only an exact match counts: 3, Monday with Tuesday, belongs to no part and gives undefined,
    // though both bits are known days.
    const part = weekParts.find(({ mask }) => mask === dayOfWeek);
    if (!part) {
      log.debug('Complexity or optionValue couldnt be found, this shouldnt happen! Something is fishy here.');
      return undefined;
    }
    const { complexity, id } = part;
    // The id narrows the options to the one part found, so callers can take the first.
    return { complexity, options: heatingRoomHelpers.getOptionsForComplexity(complexity, id) };
  },

  /** All parts of a week that is so divided, or one of them. */
  getOptionsForComplexity: (complexity: string | undefined, optionId?: string): DayOption[] =>
    weekParts
      .filter((part) => part.complexity === complexity)
      .filter(({ id }) => complexity === 'Simple' || !optionId || id === optionId)
      .map(({ id, tag }) => ({ id, description: coreLocalise(tag) })),

  getCapabilityByNameId(type: ScenarioCapabilityType, nameId: string): CapabilityModel | undefined {
    // Conditions are searched among the "when" capabilities; whatever else is asked for is
    // searched among the "then" ones.
    const capabilities =
      type === ScenarioCapabilityType.CONDITION
        ? getSupportedDevicesScenarioWhenCapabilities()
        : getSupportedDevicesScenarioThenCapabilities();
    return capabilities.find((capability) => capability.nameId === nameId);
  },

  // The builder writes the base temperature under this name and the converter reads it, for
  // instance with the ending _31 for Monday to Friday. With another form, stored plans would fall
  // back to the general base temperature.
  getTagNameForBaseTemperature: (dayOfWeek: number): string => `${TEMPLATE_BASE_TEMPERATURE_ID}_${dayOfWeek}`,
};
