import { Component } from 'react';
import { getDeviceConfig } from '../../data/domain/deviceHelpers.ts';
import { getLocalisationByDeviceId } from '../../data/domain/deviceMetadataHelpers.ts';
import { PluginBoundary } from '../../plugins/pluginBoundary.tsx';
import type { ValueChange } from '../../records/componentProps.ts';
import type { AdvancedSettingModel } from '../../rules/model/behaviourItem.ts';
import { namedValues, type SettingChange } from './behaviourValues.ts';
import type { PluginEditorProps } from './pluginBehaviourValueHost.tsx';

interface PluginAdvancedSettingsHostProps extends PluginEditorProps {
  setting: AdvancedSettingModel;
  /** What was recorded for it, by name. */
  values: Record<string, unknown>;
  isFirstRender: boolean;
  onStateChangeEvent: (deviceId: string, change: SettingChange) => void;
}

/** The plug-in's editor for one advanced setting of a behaviour. */
export class PluginAdvancedSettingsHost extends Component<PluginAdvancedSettingsHostProps> {
  /** The editor's own changes stand here at once, before the page draws again. */
  #values: Record<string, unknown> = {};

  #onStateChangeEvent = ({ name, value }: ValueChange): void => {
    const { line, setting, onStateChangeEvent } = this.props;
    this.#values[name] = value;
    onStateChangeEvent(line.deviceId, { id: setting.id, name, value });
  };

  /** Under a key of its own: the editor of the value judges, too. */
  #pageIsValidEvent = (isValid: boolean): void =>
    this.props.pageIsValidEvent(isValid, `setting ${this.props.setting.id}`, this.props.line.deviceId);

  override render() {
    const { line, interaction, setting, params, values, isFirstRender } = this.props;
    const { deviceId } = line;
    const { jsControl: Editor } = setting;
    if (!Editor) return null;
    this.#values = { ...values };
    return (
      <PluginBoundary>
        <Editor
          deviceId={deviceId}
          deviceConfig={getDeviceConfig(deviceId)}
          params={params}
          dataObject={this.#values}
          changedValues={namedValues(interaction.behaviour!.getDataValue(deviceId))}
          isFirstRender={isFirstRender}
          localisationMetadata={getLocalisationByDeviceId(deviceId)}
          onStateChangeEvent={this.#onStateChangeEvent}
          pageIsValidEvent={this.#pageIsValidEvent}
        />
      </PluginBoundary>
    );
  }
}
