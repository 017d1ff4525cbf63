import type { CategoryRecord, StatusOption } from './categoryRecord.ts';
import type { InsightRecord } from './insightRecord.ts';
import type { MessageButton, MessageTemplate } from './messageRecord.ts';
import type { Exported, PluginRecord, PluginRoute, SupportedDevice } from './pluginRecord.ts';
import { flag, list, map, object, record, text } from './readRecords.ts';
import type { CustomUnit, DeviceReports, ReportDefinition, ReportKindSettings } from './reportRecords.ts';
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
import type { TipRecord } from './tipRecord.ts';

// What a plug-in's script exports. Whoever asks all plug-ins for something meets each fault in one of them, also in one for
// devices that the home lacks. Functions, components and plain values are judged where they are used

const objects: <T extends object>(value: unknown) => T[] | undefined = list<any>(object);
const texts = list(text);
/** Of texts that the app knows. Nobody asks for any other. */
const choices: <T extends string>(value: unknown) => T[] | undefined = list<any>(text);
/** What it holds is the plug-in's, as is the place of each. */
const wholeList = <T>(value: unknown): T[] | undefined => (Array.isArray(value) ? value : undefined);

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

const kindSettings = record<ReportKindSettings>({ Periods: choices });
/** The report is of that kind, whatever stands there. */
const reportKind = (value: any): ReportKindSettings => kindSettings(value) ?? value ?? {};
const report = record<ReportDefinition>(
  {
    PropertyType: text,
    Type: list(map(reportKind)),
    DataSource: object,
    Legend: objects,
    CustomUnits: list(record<CustomUnit>({ ShowWhen: objects })),
    DisplayValues: object,
    IndexOfValues: wholeList,
  },
  'PropertyType',
);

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
  PreDetection: record({ Content: objects }),
  PreInclude: record({ Content: objects }),
  PostInclude: record({ Content: objects }),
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

/** Its type, which is not known here, tells which of these it is. */
export type AnyPlugin = PluginRecord & CategoryRecord & InsightRecord & TipRecord & ScenarioTemplate;

export const readPluginRecord = record<Exported<AnyPlugin>>({
  localization: map(map(text)),
  Routes: list(record<PluginRoute>({ url: text }, 'url')),

  ProductType: text,
  SupportedDevices: list(supportedDevice),
  SHCSupported: choices,
  Messages: (value) => (value === undefined ? value : (messages(value) ?? {})),
  HideWhenNoDriver: flag,
  DeviceCategories: texts,
  PreDetection: record({ Content: objects }),
  PostInclude: record({ Content: objects }),
  // The latter two are of an insight.
  Info: record({ Properties: objects, SelectOnParameter: objects }),

  CategoryId: text,
  EmptyState: object,
  StatusOptions: record({
    Default: text,
    Options: map(
      record<StatusOption>({
        include: texts,
        exclude: texts,
        warningList: choices,
        states: texts,
        capabilities: record({ positive: texts, negative: texts }),
      }),
    ),
  }),
  SelectOnParameter: objects,
  Slides: objects,

  ScenarioId: text,
  Categories: texts,
  RequiredPlugins: list(list(record<TemplateRequirement>({ CapabilityClass: text, Plugin: text }))),
  PlugInGroups: map(record<PlugInGroup>({ Filter: texts, AutoSelect: object, FilterTypeCategory: object })),
  Rules: list(record<TemplateRule>({ Steps: steps })),
});
