import { uniq } from 'es-toolkit';
import { callPlugin } from '../../data/domain/pluginCalls.ts';
import { getUserAndFriendsFromCache } from '../../data/domain/users.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { log } from '../../log/log.ts';
import type { ScenarioTemplate } from '../../records/scenarioTemplate.ts';
import { languageService } from '../../text/languageService.ts';
import { metadataLocalise, textsIn } from '../../text/localisationHelpers.ts';
import { getAction, getBehaviourValue } from '../model/behaviourDataHelpers.ts';
import type { ScenarioInteraction } from '../model/scenarioInteraction.ts';
import type { ScenarioDeviceModel } from '../model/scenarioModels.ts';
import { findGroupById } from './templateLookups.ts';

// Ready-made rules are told in sentences such as "When {sensor|[a detector:^pluginName:^numPlugin detectors]} sees
// somebody && …". Braces tie a piece to an entry of the template, brackets offer a choice of texts, and "^" begins a
// token that is filled in.

/** Its lamps have one value for each of their parts. */
export const LAMP_WITH_PARTS = 'Glow.Lumora.Luminaire.2.0';

/** Puts the value in as it is: "$&" is no pattern. */
const fill = (text: string, token: string, value: unknown): string =>
  text.replace(token, () => String(value));

const FIRST_CHOICE = /\[([^\]]*)\]/;
const EVERY_CHOICE = /\[([^\]]*)\]/g;

// Cutting

/** One text for each trigger, condition and action of a rule. */
export const splitTemplateTextInInteractionsText = (
  whenText: string | undefined,
  thenText: string | undefined,
): string[] => [...(whenText ? whenText.split(/&&|\|\|/) : []), ...(thenText ? thenText.split('&&') : [])];

export interface TemplateSegment {
  /** The entry of the template that the piece belongs to. */
  entryId: string;
  display: string;
  /** What a tap on it leads to. */
  kind: 'device' | 'service' | 'behaviour';
}

function kindOf(display: string): TemplateSegment['kind'] {
  if (display.includes('^pluginName') || display.includes('^numPlugin')) return 'device';
  return display.includes('^serviceName') ? 'service' : 'behaviour';
}

/** Reads a piece in braces; nothing for plain text. */
export function readTemplateSegment(segment: string): TemplateSegment | undefined {
  const content = /^\{([^}]*)\}/.exec(segment)?.[1];
  if (content === undefined) return undefined;
  const [entryId = '', display = ''] = content.split('|');
  return { entryId, display, kind: kindOf(display) };
}

/** Plain pieces and pieces in braces, in their order. A piece in braces always follows a plain one, which may be empty. */
export function splitTemplateInteractionText(text: string | undefined): string[] | undefined {
  if (!text) return undefined;
  const segments = text.split(/(\{[^}]*\})/);
  if (segments.at(-1) === '') segments.pop();
  return segments;
}

export const getIdFromTemplateInteractionText = (text: string | undefined): string | undefined =>
  splitTemplateInteractionText(text)?.map(readTemplateSegment).find(Boolean)?.entryId;

/** Whether the user finds a value of the entry in the sentences, and so can change it. */
export const behaviourCanBeModified = (
  { Rules = [], localization }: ScenarioTemplate,
  entryId: string,
): boolean =>
  Rules.flatMap(({ Steps = [] }) => [Steps[0]?.HyperLinkedWhen, Steps[0]?.HyperLinkedThen])
    .flatMap((tag) => (tag && splitTemplateInteractionText(metadataLocalise(localization, tag))) || [])
    .map(readTemplateSegment)
    .some((segment) => segment?.entryId === entryId && /\^(?!pluginName|numPlugin)/.test(segment.display));

// Filling

/** Singular or plural. The result is markup. */
export const getStaticText = (segment: string, deviceCount: number): string =>
  segment.replace(EVERY_CHOICE, (_choice, content: string) => {
    const [one = '', many = one] = content.split(':');
    return deviceCount > 1 ? many : one;
  });

/** For none, one or many devices. An alternative that the text lacks is replaced by the one before it. */
export function getDeviceText(display: string, devices: readonly ScenarioDeviceModel[]): string {
  if (!display.includes('[')) return '';
  const choice = FIRST_CHOICE.exec(display);
  if (!choice) return display;
  const [none = '', one = none, many] = choice[1]!.split(':');
  const [first] = devices;
  if (devices.length > 1 && many) return fill(many, '^numPlugin', devices.length);
  if (!first || !one) return none;
  if (one.includes('^pluginName')) return fill(one, '^pluginName', first.label);
  // A service has no name of its own: what is said of many devices stands for it.
  if (one.includes('^serviceName')) return many ?? '';
  return devices.length > 1 ? (many ?? one) : one;
}

interface Choice {
  fallback: string;
  /** What is shown once there is a value. */
  valueText: string;
  token: string;
}

function readChoice(content: string): Choice {
  const [fallback = '', valueText] = content.split(':');
  if (valueText === undefined) return { fallback, valueText: '', token: content };
  const name = valueText.split('^')[1]?.split(' ')[0];
  return { fallback, valueText, token: name === undefined ? valueText : `^${name}` };
}

/** The friendly name, if it is an account. Their names differ in the case of their letters. */
function nameOf(value: string): string {
  const wanted = value.toLowerCase();
  const user = getUserAndFriendsFromCache().find(({ accountName }) => accountName.toLowerCase() === wanted);
  const member = entityCache.homeMembers.first(({ config }) => config.accountName?.toLowerCase() === wanted);
  return user?.friendlyName || member?.config.name || value;
}

/** The value as the plug-in of the interaction's first device says it. */
function valueOf({ behaviour, capability, devices, ruleId, id }: ScenarioInteraction): unknown {
  const device = devices[0]!;
  const { item, behaviourType } = behaviour!;
  const { buttonValues, ...dataValue } = behaviour!.dataValue;
  // The others may hold the button that the template began with.
  const values = buttonValues?.[device.id] ?? dataValue[device.id];
  const { plugin, supportedDevice } = entityCache.devicePluginByDeviceId.get(device.id) ?? {};
  const stored = getBehaviourValue(device.id, ruleId, id, behaviourType);
  const said = callPlugin(() =>
    supportedDevice?.PredefinedScenarioJsValueFunction?.(
      { default: values },
      capability?.nameId,
      behaviourType,
      item!.id,
      plugin?.localization,
      stored,
    ),
  );
  const value = said ?? values?.value;
  if (value === undefined) {
    log.warn('Plugin has no PredefinedScenarioJsValueFunction defined for device:', device.id);
  }
  return value ?? '';
}

/** What plug-in code has stored of the interaction under this name. */
function storedValueOf({ behaviour, devices, ruleId, id }: ScenarioInteraction, name: string): unknown {
  const device = devices[0]!;
  if (!behaviour) return undefined;
  if (behaviour.behaviourType === 'Actions') {
    const value = getAction(device.id, ruleId, id)[0]?.value.params?.[name]?.value;
    return value === '' || value === null ? undefined : value;
  }
  const [stored] = getBehaviourValue(device.id, ruleId, id, behaviour.behaviourType);
  const property = stored?.isCustom ? stored.value.properties?.[name] : undefined;
  const compared = stored?.value.conditions?.[0]?.params?.rightOp?.value;
  return [property, compared].find((value) => value === 0 || value);
}

function textOfChoice(
  choice: Choice,
  interaction: ScenarioInteraction,
  template: ScenarioTemplate,
  groupId: string | undefined,
): string {
  const { fallback, valueText, token } = choice;
  const { behaviour, devices } = interaction;
  const { localization, ScenarioId } = template;
  const [device] = devices;
  if (!device) return fallback;
  const several = () => metadataLocalise(localization, 'MultipleValues');
  if (devices.some(({ deviceUid }) => deviceUid === LAMP_WITH_PARTS)) return several();
  if (devices.length > 1) {
    const texts = devices.map((each) => {
      const ofOne = Object.assign(interaction.getCopy(), { devices: [each] });
      return textOfChoice(choice, ofOne, template, groupId);
    });
    return uniq(texts).length === 1 ? texts[0]! : several();
  }

  const dataValue = behaviour?.item?.dataValue;
  if (token === '^value' && dataValue) return fill(valueText, token, valueOf(interaction));

  const buttons: Record<string, number> | undefined = dataValue?.buttonValues?.[device.id];
  if (token === '^buttonValues' && buttons) {
    const pressed = Object.keys(buttons).filter((index) => buttons[index] === 1);
    return fill(valueText, token, pressed.map((index) => Number(index) + 1).join(','));
  }

  const ownTexts = findGroupById(ScenarioId, groupId)?.BehaviourFunctions;
  const ownName = token.startsWith('^_') ? token.slice(2) : '';
  if (typeof ownTexts?.[ownName] === 'function') {
    const stored = behaviour
      ? getBehaviourValue(device.id, interaction.ruleId, interaction.id, behaviour.behaviourType)
      : [];
    const wording = textsIn(localization, languageService.getCurrentLanguage());
    const text = callPlugin(() => ownTexts[ownName]!(stored, device.deviceUid, wording));
    return text === undefined ? fallback : fill(valueText, token, text);
  }

  const value = storedValueOf(interaction, token.replace('^', ''));
  if (value === undefined) return fallback;
  if (behaviour?.behaviourType !== 'Actions') return fill(valueText, token, value);
  const text = String(value);
  return token === '^recipientAccountNames' && text.indexOf(',') > 0
    ? `${text.split(',').length} ${metadataLocalise(localization, 'Recipients')}`
    : fill(valueText, token, nameOf(text));
}

/** Fills in the values of an interaction. What is filled in is not searched for choices again. */
export function getBehaviourValueText(
  display: string,
  interaction: ScenarioInteraction,
  template: ScenarioTemplate,
  groupId: string | undefined,
): string {
  if (!interaction.behaviour?.item) {
    log.error("The interaction's Behaviour Item was not generated correctly!");
  }
  return display.replace(EVERY_CHOICE, (_choice, content: string) =>
    textOfChoice(readChoice(content), interaction, template, groupId),
  );
}
