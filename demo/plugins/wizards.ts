/*
 * Announces the app's own wizards as abstract scenario templates: they have a name, a place in the
 * categories and requirements, but no rules or device groups. Each exported function passes its id
 * and a short description to wizard(), which builds the record.
 */
import { homeVocabulary } from '../../src/config/homeVocabulary.ts';
import type { Exported } from '../../src/records/pluginRecord.ts';
import type { ScenarioTemplate, TemplateRequirement } from '../../src/records/scenarioTemplate.ts';
import { type Words, wording } from './parts/wording.ts';

const { HEATINGDEVICEUID } = homeVocabulary;

interface Wizard {
  name: Words[string];
  text: Words[string];
  categories: string[];
  /**
   * Place within the category; one number serves all the categories given.
   */
  position: number;
  /**
   * Classes of capabilities, or kinds of devices, without which the wizard has nothing to offer. One of each list will
   * do.
   */
  needs: string[][];
}

/**
 * The dot decides: 'Dimming' becomes a CapabilityClass, while a dotted name is taken for a kind of
 * device. A capability class with a dot in its name would therefore end up as a Plugin.
 */
const requirement = (name: string): TemplateRequirement =>
  name.includes('.') ? { Plugin: name, Number: 1 } : { CapabilityClass: name, Number: 1 };

/** The app has a wizard of its own for each of these ids. */
const wizard = (
  ScenarioId: string,
  { name, text, categories, position, needs }: Wizard,
): Exported<ScenarioTemplate> => ({
  localization: wording({ [ScenarioId]: name, Description: text }),
  ScenarioId,
  IsAbstract: true,
  Categories: categories,
  PositionInCategory: position,
  Description: 'Description',
  RequiredPlugins: needs.map((alternatives) => alternatives.map(requirement)),
});

export const heatingRoom = () =>
  wizard('HeatingRoom', {
    name: ['Heating plan', 'Heizplan'],
    text: [
      'Warm when you are there, and saves energy when you are not.',
      'Warm, wenn Sie da sind, sonst sparsam.',
    ],
    categories: ['ClimateId'],
    position: 1,
    needs: [['TargetTemperature']],
  });
/**
 * Two lists, so both are needed: something to heat with and something that notices an open window.
 */
export const windowReduction = () =>
  wizard('WindowReduction', {
    name: ['Open windows', 'Offene Fenster'],
    text: [
      'Turns the heating down while a window is open.',
      'Regelt die Heizung bei offenem Fenster herunter.',
    ],
    categories: ['DoorsId'],
    position: 1,
    needs: [['TargetTemperature'], ['OpenCloseDetection']],
  });
export const mouldProtection = () =>
  wizard('MouldProtection', {
    name: ['Mold protection', 'Schimmelschutz'],
    text: ['Tells you when to let fresh air in.', 'Sagt Ihnen, wann Sie lüften sollten.'],
    categories: ['ClimateId'],
    position: 3,
    needs: [['ActualTemperatureOutside'], ['TargetTemperature']],
  });
/**
 * One list with two classes, so either switchable or dimmable lamps are enough. It appears in two
 * categories, first in both.
 */
export const virtualResident = () =>
  wizard('VirtualResident', {
    name: ['Lived-in look', 'Anwesenheit vortäuschen'],
    text: ['Switches lamps as if somebody were at home.', 'Schaltet Lampen, als wäre jemand zu Hause.'],
    categories: ['SecurityId', 'LightingId'],
    position: 1,
    needs: [['OnOffSwitch', 'Dimming']],
  });
/**
 * The first requirement is a device id from the vocabulary, which goes through the same test for a
 * dot.
 */
export const ecoOverwrite = () =>
  wizard('EcoOverwrite', {
    name: ['Heat only what you need', 'Nur heizen, was nötig ist'],
    text: ['Your rooms tell the heating system how warm to be.', 'Ihre Räume steuern die Heizungsanlage.'],
    categories: ['ClimateId'],
    position: 4,
    needs: [[HEATINGDEVICEUID], ['TargetTemperature']],
  });
