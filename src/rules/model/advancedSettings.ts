import { callPlugin } from '../../data/domain/pluginCalls.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import type { SupportedDevice } from '../../records/pluginRecord.ts';
import type { AdvancedSettingDeclaration, SaveFragment } from '../../records/ruleDeclarations.ts';
import { newId } from '../../text/uniqueId.ts';
import type { BehaviourItem, SaveCallbacks } from './behaviourItem.ts';

/** For one interaction. */
export interface FilingCallbacks extends SaveCallbacks<SaveFragment> {
  /** A rule without the part that could not be made must not be saved. */
  tellOutcome(deviceId: string, isMade: boolean): void;
}

/** False when it failed. */
type GenerateFunction = (values: object, deviceId: string, save: SaveFragment, sharedId?: string) => boolean;

type WithFunction = Pick<AdvancedSettingDeclaration, 'JsFunction'>;

export const hasGenerateFunction = ({ JsFunction }: WithFunction): boolean =>
  typeof JsFunction?.generateFunction === 'function';

/** The plug-in's function that makes parts of a rule from a setting; one that does nothing if there is none. */
export const getGenerateFunction =
  ({ JsFunction }: WithFunction): GenerateFunction =>
  (...values) =>
    callPlugin(() => {
      JsFunction?.generateFunction?.(...values);
      return true;
    }) ?? false;

function declarationsOf(
  deviceId: string,
  { item, behaviourType }: BehaviourItem,
): AdvancedSettingDeclaration[] {
  const supportedDevice = entityCache.devicePluginByDeviceId.get(deviceId)?.supportedDevice;
  const { ActionMapping = [], InteractionCapabilities = [] }: Partial<SupportedDevice> =
    supportedDevice ?? {};
  const behaviours =
    behaviourType === 'Actions'
      ? ActionMapping.flatMap(({ Actions = [] }) => Actions)
      : InteractionCapabilities.flatMap(({ Conditions = [], Triggers = [] }) => [...Conditions, ...Triggers]);
  return behaviours
    .filter(({ Id }) => Id === item?.id)
    .flatMap(({ AdvancedSettings = [] }) => AdvancedSettings);
}

/** The plug-in may ask for one of the behaviour's values, or for none. */
function valuesFor({ MainParamName }: AdvancedSettingDeclaration, values: Record<string, any>) {
  if (MainParamName === false) return {};
  return MainParamName && MainParamName in values ? { [MainParamName]: values[MainParamName] } : values;
}

/** Lets the plug-in make its parts of the rule from the changed settings, given by their ids. */
export function saveAdvancedSetting(
  changes: Record<string, object>,
  deviceId: string,
  behaviour: BehaviourItem,
  callbacks: FilingCallbacks,
): void {
  const declarations = declarationsOf(deviceId, behaviour);
  const sharedId = newId();
  const outcomes: boolean[] = [];
  for (const [id, values] of Object.entries(changes)) {
    const declaration = declarations.find(({ Id }) => Id === id);
    if (!declaration || !hasGenerateFunction(declaration)) continue;
    const isMade = getGenerateFunction(declaration)(
      { ...values, ...valuesFor(declaration, behaviour.getDataValue(deviceId)) },
      deviceId,
      behaviour.selectCallbackFunction(callbacks, declaration.isCondition),
      sharedId,
    );
    outcomes.push(isMade);
  }
  if (outcomes.length) callbacks.tellOutcome(deviceId, outcomes.every(Boolean));
}
