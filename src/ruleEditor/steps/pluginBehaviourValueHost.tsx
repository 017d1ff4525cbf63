/*
 * Draws the editor that a plug-in brings for a behaviour's value and ties it to one device line.
 * Recorded values go in as a list of named values, and what the editor reports comes back through
 * two callbacks, to which the host adds the device's id. It holds no state, so a change shows once
 * the page passes a new interaction down.
 */
import { getDeviceConfig } from '../../data/domain/deviceHelpers.ts';
import { getLocalisationByDeviceId } from '../../data/domain/deviceMetadataHelpers.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { PluginBoundary } from '../../plugins/pluginBoundary.tsx';
import type { ValueChange } from '../../records/componentProps.ts';
import type { ScenarioInteraction } from '../../rules/model/scenarioInteraction.ts';
import { type DeviceLine, namedValues, pressedButtons } from './behaviourValues.ts';
import { type InteractionPage, routeTo } from './interactionRoad.ts';
import type { InteractionStepParams } from './interactionStep.tsx';

/** What both hosts of plug-in editors on the value page get. */
export interface PluginEditorProps {
  line: DeviceLine;
  interaction: ScenarioInteraction;
  params: InteractionStepParams & { scenarioId: string };
  /**
   * The key tells apart several judges of one device, so that one editor's consent doesn't wipe
   * out another's objection.
   */
  pageIsValidEvent: (isValid: boolean, key: string, deviceId: string) => void;
}

interface PluginBehaviourValueHostProps extends PluginEditorProps {
  onStateChangeEvent: (deviceId: string, change: ValueChange) => void;
}

const valuePage: InteractionPage = 'specifyBehaviourValue';

/** The plug-in's editor for the value of a behaviour. */
export function PluginBehaviourValueHost(props: PluginBehaviourValueHostProps) {
  const { line, interaction, params, onStateChangeEvent, pageIsValidEvent } = props;
  const { deviceId, deviceUId, js: Editor } = line;
  // A line without an editor draws nothing; the page must then manage without a report from it.
  if (!Editor) return null;
  // Needs an interaction whose behaviour and item are already chosen, as neither is checked here.
  const values = namedValues(interaction.behaviour!.getDataValue(deviceId));
  return (
    <PluginBoundary key={`plugin_${deviceId}`}>
      <Editor
        deviceId={deviceId}
        deviceUId={deviceUId}
        deviceConfig={getDeviceConfig(deviceId)}
        plugInName={entityCache.devicePluginByDeviceId.get(deviceId)?.plugin?.id}
        dataObject={values.length ? values : undefined}
        changedValues={pressedButtons(interaction, deviceId)}
        behaviourId={interaction.behaviour!.item!.id}
        params={params}
        localisationMetadata={getLocalisationByDeviceId(deviceId)}
        additionalJSPageRedirectLink={routeTo(valuePage, params)}
        onStateChangeEvent={(change) => onStateChangeEvent(deviceId, change)}
        pageIsValidEvent={(isValid) => pageIsValidEvent(isValid, 'pluginUI', deviceId)}
      />
    </PluginBoundary>
  );
}
