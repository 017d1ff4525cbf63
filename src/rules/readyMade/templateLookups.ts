import { filterDevicesByTypesList } from '../../data/domain/deviceHelpers.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import type { Device } from '../../records/records.ts';
import type { BehaviourType } from '../../records/ruleDeclarations.ts';
import type {
  PlugInGroup,
  ScenarioTemplate,
  TemplateBehaviours,
  TemplateEntry,
  TemplateRule,
  TemplateStep,
} from '../../records/scenarioTemplate.ts';
import type { CapabilityModel } from '../model/scenarioModels.ts';
import { getThenCapabilityByBehaviourMappingIdAndDeviceUid } from '../offer/thenCapabilityHelpers.ts';
import { getWhenCapabilityByBehaviourMappingIdAndDeviceUid } from '../offer/whenCapabilityHelpers.ts';

export const getTemplates = (): readonly ScenarioTemplate[] => entityCache.predefinedScenarios.all();

export const findTemplate = (templateId: string | undefined): ScenarioTemplate | undefined =>
  templateId ? getTemplates().find(({ ScenarioId }) => ScenarioId === templateId) : undefined;

export const findTemplatesByCategory = (categoryId: string): ScenarioTemplate[] =>
  getTemplates().filter(({ Categories }) => Categories?.includes(categoryId));

/** Whether scenarios made from the template can be switched off. */
export const isTemplateActive = (templateId: string | undefined): boolean =>
  findTemplate(templateId)?.Deactivatable ?? true;

// Rules, steps and entries. The description of a rule is also its id.

export const findRuleById = (
  rules: readonly TemplateRule[] | undefined,
  description: string | undefined,
): TemplateRule | undefined => rules?.find(({ Description }) => Description === description);

export const findRule = (
  templateId: string | undefined,
  description: string | undefined,
): TemplateRule | undefined => findRuleById(findTemplate(templateId)?.Rules, description);

export const findStep = (
  templateId: string | undefined,
  description: string | undefined,
): TemplateStep | undefined => findRule(templateId, description)?.Steps?.[0];

const entriesOf = ({ When = [], Then = [] }: TemplateStep): TemplateEntry[] => [...When, ...Then];

const entriesOfRule = ({ Steps = [] }: TemplateRule): TemplateEntry[] => Steps.flatMap(entriesOf);

export function findBehaviour(
  templateId: string | undefined,
  description: string | undefined,
  entryId: string | undefined,
): TemplateEntry | undefined {
  const step = findStep(templateId, description);
  return step && entriesOf(step).find(({ Id }) => Id === entryId);
}

/** -1 when no rule has the entry. @public */
export const getTemplateIndex = (rules: readonly TemplateRule[], entryId: string): number =>
  rules.findIndex((rule) => entriesOfRule(rule).some(({ Id }) => Id === entryId));

// Groups of devices

export const getPlugInGroup = (
  templateId: string | undefined,
  groupId: string | undefined,
): PlugInGroup | undefined =>
  groupId === undefined ? undefined : findTemplate(templateId)?.PlugInGroups?.[groupId];

/** The devices that an entry chooses from. */
export function findGroupById(
  templateId: string | undefined,
  entryId: string | undefined,
): PlugInGroup | undefined {
  const entries = findTemplate(templateId)?.Rules?.flatMap(entriesOfRule);
  const entry = entries?.find(({ Id }) => Id === entryId);
  return getPlugInGroup(templateId, entry?.PlugInGroup?.GroupId);
}

/**
 * The id of the entry that lays down this behaviour for this kind of device; "" when none does. Several entries may: those
 * for the use that people make of the devices come first, then one that is not taken. The template may not know the newest
 * version of a device: then such a one is meant.
 */
export function getGroupIdByBehaviourId(
  rule: TemplateRule,
  behaviourId: string,
  deviceUid: string,
  groups: Record<string, PlugInGroup> = {},
  taken: readonly (string | undefined)[] = [],
  devices: readonly Device[] = [],
): string {
  const [step] = rule.Steps ?? [];
  const entries = entriesOf(step ?? {}).filter(({ Behaviours, Actions }) =>
    [Behaviours?.Triggers, Behaviours?.Conditions, Actions].some((map) => map && behaviourId in map),
  );
  const groupOf = ({ PlugInGroup }: TemplateEntry) => groups[PlugInGroup?.GroupId ?? ''];
  const listed = entries.filter((entry) => groupOf(entry)?.Filter?.includes(deviceUid));
  const known = listed.length ? listed : entries;
  // One kind of sensor may serve doors and windows.
  const fitting = known.filter((entry) => {
    const uses = groupOf(entry)?.FilterTypeCategory;
    return !uses || filterDevicesByTypesList(devices, uses).length > 0;
  });
  const meant = fitting.length ? fitting : known;
  const free = meant.find(({ Id }) => !taken.includes(Id));
  return (free ?? (listed.length ? meant[0] : undefined))?.Id ?? '';
}

// Behaviours

export const getTemplateBehaviours = (
  { Actions, Behaviours }: TemplateEntry,
  behaviourType: BehaviourType,
): TemplateBehaviours | undefined => (behaviourType === 'Actions' ? Actions : Behaviours?.[behaviourType]);

export const getTemplateBehaviourKey = (
  entry: TemplateEntry,
  behaviourType: BehaviourType,
): string | undefined =>
  Object.keys(getTemplateBehaviours(entry, behaviourType) ?? {}).find((key) => key !== 'ReadOnly');

type Skeleton = Record<string, object>;

/** The behaviours that the template begins with: for each rule a record with their ids. @public */
export function getTriggersArrayFromTemplate({ Rules = [] }: ScenarioTemplate): {
  trigger: Skeleton[];
  conditions: Skeleton[];
  actions: Skeleton[];
} {
  const firstIds = (maps: (TemplateBehaviours | undefined)[]): Skeleton =>
    Object.fromEntries(maps.flatMap((map) => Object.keys(map ?? {}).slice(0, 1)).map((id) => [id, {}]));
  const steps = Rules.map(({ Steps }) => Steps?.[0] ?? {});
  return {
    trigger: steps.map(({ When = [] }) => firstIds(When.map(({ Behaviours }) => Behaviours?.Triggers))),
    conditions: steps.map(({ When = [] }) => firstIds(When.map(({ Behaviours }) => Behaviours?.Conditions))),
    actions: steps.map(({ Then = [] }) => firstIds(Then.map(({ Actions }) => Actions))),
  };
}

/** The capability behind a behaviour of a template. The map is the entry's `Behaviours`, or for actions the entry. */
export function getTemplateCapability(
  map: TemplateEntry | NonNullable<TemplateEntry['Behaviours']> | undefined,
  behaviourType: BehaviourType,
  deviceUids: readonly string[],
  behaviourKey: string | undefined,
): CapabilityModel | undefined {
  if (!behaviourKey || !(map as Record<string, unknown> | undefined)?.[behaviourType]) return undefined;
  for (const uid of deviceUids) {
    const capability =
      behaviourType === 'Actions'
        ? getThenCapabilityByBehaviourMappingIdAndDeviceUid(behaviourKey, uid)
        : getWhenCapabilityByBehaviourMappingIdAndDeviceUid(behaviourKey, uid, behaviourType);
    if (capability) return { ...capability, deviceUid: [...deviceUids] };
  }
  return undefined;
}
