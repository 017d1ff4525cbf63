import type { MessageButton, MessageTemplate } from './messageRecord.ts';
import type { PluginRecord, PluginRoute, SupportedDevice } from './pluginRecord.ts';
import { flag, list, map, object, record, text } from './readRecords.ts';
import type { CustomUnit, DeviceReports, ReportDefinition } from './reportRecords.ts';
import type {
  ActionDeclaration,
  ActionMappingDeclaration,
  BehaviourDeclaration,
  InteractionCapabilityDeclaration,
} from './ruleDeclarations.ts';
import type {
  PlugInGroup,
  ScenarioTemplate,
  TemplateBehaviour,
  TemplateEntry,
  TemplateRequirement,
  TemplateRule,
  TemplateStep,
} from './scenarioTemplate.ts';

// What a plug-in's script exports. Whoever asks all plug-ins for something meets each fault in one of them, also in one for
// devices that the home lacks. Functions, components and plain values are judged where they are used

const objects: <T extends object>(value: unknown) => T[] | undefined = list<any>(object);
const texts = list(text);

const button = record<MessageButton>({ Name: text, Url: text });
const message = record<MessageTemplate>({ Title: text, Body: text, Icon: text, Actions: list(button) });
/** What cannot be read stays as an empty one: there is something to tell. */
const messages = map((value) => message(value) ?? {});

const capability = {
  CapabilityClass: text,
  CapabilityType: text,
  StateSuffix: texts,
  VrccRequiredDevices: texts,
};
const behaviour = { Id: text, AdvancedSettings: objects };
const behaviours = list(record<BehaviourDeclaration>({ ...behaviour, VrccRequiredDevices: texts }));

const report = record<ReportDefinition>(
  {
    PropertyType: text,
    Type: objects,
    DataSource: object,
    Legend: objects,
    CustomUnits: list(record<CustomUnit>({ ShowWhen: objects })),
    DisplayValues: object,
  },
  'PropertyType',
);
const pages = record({ Content: objects });

const supportedDevice = record<SupportedDevice>({
  DeviceUid: (value) => text(value) ?? '',
  Icon: text,
  Description: text,
  DeviceCategories: texts,
  CustomMessages: messages,
  InteractionCapabilities: list(
    record<InteractionCapabilityDeclaration>({
      ...capability,
      Triggers: behaviours,
      Conditions: behaviours,
    }),
  ),
  ActionMapping: list(
    record<ActionMappingDeclaration>({ ...capability, Actions: list(record<ActionDeclaration>(behaviour)) }),
  ),
  TypeCategories: list(record({ Id: text, Types: list(record({ Categories: texts, UseCaseType: texts })) })),
  DeviceSummary: list(record({ ShowWhen: objects, DisplayValues: object })),
  DeviceInfo: record({ Properties: objects }),
  Info: record({ Properties: objects }),
  Reports: record<DeviceReports>({
    data: list(report),
    GroupedProperties: record({ PropertyTypes: texts }),
  }),
  PreDetection: pages,
  PreInclude: pages,
  PostInclude: pages,
  PredefinedRequiredDevices: map(texts),
});

const templateBehaviour = record<TemplateBehaviour>({
  CustomValues: objects,
  CustomAdvancedSettings: objects,
});
/** The key "ReadOnly" is none. */
const templateBehaviours = map((value) => (typeof value === 'object' ? templateBehaviour(value) : value));
const templateEntries = list(
  record<TemplateEntry>({
    Id: text,
    PlugInGroup: object,
    Behaviours: record({ Triggers: templateBehaviours, Conditions: templateBehaviours }),
    Actions: templateBehaviours,
  }),
);
const steps = list(record<TemplateStep>({ When: templateEntries, Then: templateEntries, Delay: object }));

const readTemplate = record<ScenarioTemplate>({
  ScenarioId: text,
  Categories: texts,
  RequiredPlugins: list(list(record<TemplateRequirement>({ CapabilityClass: text, Plugin: text }))),
  PlugInGroups: map(record<PlugInGroup>({ Filter: texts, AutoSelect: object, FilterTypeCategory: object })),
  Rules: list(record<TemplateRule>({ Steps: steps })),
});

const statusOption = record({
  include: texts,
  exclude: texts,
  warningList: texts,
  states: texts,
  capabilities: record({ positive: texts, negative: texts }),
});

const readOthers = record<PluginRecord>({
  localization: map(map(text)),
  ProductType: text,
  SupportedDevices: list(supportedDevice),
  Routes: list(record<PluginRoute>({ url: text }, 'url')),
  Messages: (value) => (value === undefined ? value : (messages(value) ?? {})),
  Info: record({ Properties: objects, SelectOnParameter: objects }),
  HideWhenNoDriver: flag,
  SHCSupported: texts,
  DeviceCategories: texts,
  PreDetection: pages,
  PostInclude: pages,
  // Of a category, a tip and an insight
  CategoryId: text,
  EmptyState: object,
  StatusOptions: record({ Default: text, Options: map(statusOption) }),
  Slides: objects,
  SelectOnParameter: objects,
});

export const readPluginRecord = (exported: unknown): PluginRecord | undefined =>
  readOthers(readTemplate(exported));
