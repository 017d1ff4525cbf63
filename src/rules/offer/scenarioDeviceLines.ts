/*
 * Matches the home's devices with what plug-ins declare for a behaviour and turns the matches into
 * line models. Both exports walk the same list of supported devices and look the behaviour up
 * through declarationOf. getScenarioDevices gives a line for each device, while
 * getScenarioDeviceGroupListed first seeks an earlier line that the next kind of device can join
 * and opens a new one only if there is none. Whether kinds fit together is judged by
 * findActionLine for actions and by findSettingLine for triggers and conditions.
 */
import { groupBy, isEqual } from 'es-toolkit';
import { getDevicePlugins } from '../../data/domain/deviceHelpers.ts';
import type { SupportedDevice } from '../../records/pluginRecord.ts';
import type {
  ActionDeclaration,
  BehaviourDeclaration,
  BehaviourType,
} from '../../records/ruleDeclarations.ts';
import { getAction } from '../model/behaviourDataHelpers.ts';
import type { BehaviourModel } from '../model/behaviourItem.ts';
import type { ScenarioInteraction } from '../model/scenarioInteraction.ts';
import {
  createScenarioGroupedDevicesBySettingTypeModel,
  createScenarioGroupedDevicesCapabilityDataModel,
  type ScenarioGroupedDevicesBySettingTypeModel,
} from '../model/scenarioModelBuilders.ts';
import type { ScenarioDeviceModel } from '../model/scenarioModels.ts';
import { getScenarioWhenCapabilityByIdAndDeviceId } from './whenCapabilityHelpers.ts';

type Line = ScenarioGroupedDevicesBySettingTypeModel;
type Declaration = ActionDeclaration & BehaviourDeclaration;

/**
 * The order of the plug-ins, and of the entries within each, decides the order of the lines in
 * both exports.
 */
const supportedDevices = (): SupportedDevice[] =>
  getDevicePlugins().flatMap(({ SupportedDevices }) => SupportedDevices!);

function declarationOf(
  { ActionMapping = [], InteractionCapabilities = [] }: SupportedDevice,
  behaviourType: BehaviourType,
  mappingId: string | undefined,
  capabilityType?: string,
): Declaration | undefined {
  // Actions are looked up in the action mapping, where capabilityType plays no part. Other
  // behaviours come from the list that behaviourType names in each capability; without a
  // capabilityType, all capabilities are searched.
  const declarations: Declaration[] =
    behaviourType === 'Actions'
      ? ActionMapping.flatMap(({ Actions = [] }) => Actions)
      : InteractionCapabilities.filter(
          ({ CapabilityType }) => !capabilityType || CapabilityType === capabilityType,
        ).flatMap((capability) => capability[behaviourType] ?? []);
  // If several capabilities declare the same Id, the first one wins.
  return declarations.find(({ Id }) => Id === mappingId);
}

/** One line for each of the devices that knows the behaviour. */
export function getScenarioDevices(
  devices: readonly Pick<ScenarioDeviceModel, 'id' | 'deviceUid'>[],
  behaviourType: BehaviourType,
  { id: mappingId, stateName, capabilityType }: BehaviourModel,
): Line[] {
  const byUid = groupBy(devices, ({ deviceUid }) => deviceUid);
  return supportedDevices().flatMap((entry) => {
    const { DeviceUid } = entry;
    // Undefined for a kind that the given devices don't include, which then spares the lookup. A
    // device whose uid is in no plug-in gets no line.
    const ofKind = byUid[DeviceUid];
    const declaration = ofKind && declarationOf(entry, behaviourType, mappingId, capabilityType);
    if (!declaration) return [];
    return ofKind.map(({ id }) =>
      createScenarioGroupedDevicesBySettingTypeModel(DeviceUid, declaration, stateName, id, capabilityType),
    );
  });
}

/** Devices whose actions have other parameters cannot share one setting. */
const parametersOf = (deviceId: string, { ruleId, id }: ScenarioInteraction): string[] => {
  // Only the names of the parameters count, not their values, and sorting makes their order
  // irrelevant: { b: 1, a: 2 } and { a: 5, b: 6 } both give ['a', 'b']. Without an action the list
  // is empty, so two devices that have none compare as equal.
  const [action] = getAction(deviceId, ruleId, id);
  return Object.keys(action?.value.params ?? {}).toSorted();
};

function findActionLine(
  lines: readonly Line[],
  { CompatibilityId }: Declaration,
  deviceId: string,
  interaction: ScenarioInteraction,
): Line | undefined {
  // An action that declares no compatibility never joins another line.
  if (!CompatibilityId) return undefined;
  const parameters = parametersOf(deviceId, interaction);
  return lines.find(
    (line) =>
      line.compatibilityId === CompatibilityId &&
      isEqual(parametersOf(line.deviceId, interaction), parameters),
  );
}

function findSettingLine(
  lines: readonly Line[],
  { SettingType, Min, Max, Range }: Declaration,
  deviceUid: string,
  { capability }: ScenarioInteraction,
): Line | undefined {
  // With suffixes the device has several values of the kind.
  if (getScenarioWhenCapabilityByIdAndDeviceId(capability?.nameId, deviceUid)?.stateSuffix?.length) {
    return undefined;
  }
  // All five must agree, and a limit missing on both sides counts as equal. With the same
  // SettingType, a range of 0 to 100 joins another of 0 to 100, but 0 to 50 opens a line of its
  // own.
  const setting = [SettingType, Min, Max, Range?.Min, Range?.Max];
  return lines.find(({ settingType, min, max, range }) =>
    isEqual([settingType, min, max, range?.min, range?.max], setting),
  );
}

/** The lines of the value page: kinds of devices that one setting serves stand together. */
export function getScenarioDeviceGroupListed(interaction: ScenarioInteraction): Line[] {
  const { item, behaviourType } = interaction.behaviour ?? {};
  if (!item || !behaviourType) return [];
  const isAction = behaviourType === 'Actions';
  const lines: Line[] = [];
  for (const entry of supportedDevices()) {
    const { DeviceUid, Action, StateName } = entry;
    // The first device of a kind stands for the whole kind here; further ones of the same uid add
    // nothing to the lines.
    const device = interaction.devices.find(({ deviceUid }) => deviceUid === DeviceUid);
    const declaration = device && declarationOf(entry, behaviourType, item.id);
    if (!declaration) continue;
    const line = isAction
      ? findActionLine(lines, declaration, device.id, interaction)
      : findSettingLine(lines, declaration, DeviceUid, interaction);
    if (line) {
      // The line keeps the declaration and device of the kind that opened it; a kind that joins
      // adds just its capability data. Later kinds are therefore compared with the first one.
      line.capabilityData.push(createScenarioGroupedDevicesCapabilityDataModel(DeviceUid, declaration));
      continue;
    }
    // The compatibility is handed over for actions only, and findActionLine needs it there to let
    // later kinds join this line.
    lines.push(
      createScenarioGroupedDevicesBySettingTypeModel(
        DeviceUid,
        declaration,
        isAction ? Action : StateName,
        device.id,
        undefined,
        isAction ? declaration.CompatibilityId : undefined,
      ),
    );
  }
  return lines;
}
