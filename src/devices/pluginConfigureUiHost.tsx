import { cloneDeep } from 'es-toolkit';
import { getAllConfigs } from '../data/domain/capabilityConfigLookups.ts';
import { getPropertyStateName } from '../data/domain/capabilityStateHelpers.ts';
import { getLocalisationMetaData } from '../data/domain/deviceMetadataHelpers.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { PluginBoundary } from '../plugins/pluginBoundary.tsx';
import type { CapabilityConfig, Device } from '../records/records.ts';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';

export interface NamedValue {
  name: string;
  value: unknown;
}

export interface ConfigChange extends NamedValue {
  capabilityType?: string;
  /** Only a plain false refuses the value. */
  isValid?: boolean;
}

export interface PluginConfigureUiHostProps {
  device: Device;
  /** Unsaved edits, so that the plug-in's part shows them again after a side step. */
  deviceConfigChanges: Record<string, unknown>;
  capabilityConfigChanges: Record<string, unknown>;
  tagChanges: Record<string, unknown>;
  customDataForConfigureUI: NamedValue[];
  onStateChangeEvent: (change: ConfigChange) => void;
  onTagChangeEvent: (change: NamedValue) => void;
  onDeviceConfigChangeEvent: (changes: NamedValue[]) => void;
  onCustomDataChangeEvent: (changes: NamedValue[]) => void;
  setCustomDeleteDeviceDialogTexts: (texts: any) => void;
}

/** As the configuration records stand, or with states in the place of settings. */
type InfoRecord = CapabilityConfig & { capabilityType?: string; state?: any };

interface State {
  deviceInfo: InfoRecord[];
  deviceTags: NonNullable<Device['tags']>;
  deviceConfig: Device['config'];
  errors: Record<string, boolean>;
}

/** Writes the value wherever a record of the type has the name. */
function withChange(records: InfoRecord[], { name, value, capabilityType }: ConfigChange): InfoRecord[] {
  const changed = cloneDeep(records);
  for (const record of changed) {
    if (capabilityType && (record.capabilityType ?? record.type) !== capabilityType) continue;
    const values = record.state ?? record.config;
    if (Array.isArray(values)) {
      for (const entry of values)
        if (getPropertyStateName(entry.stateEntity) === name) entry.targetValue = value;
    } else if (values && name in values) values[name] = value;
  }
  return changed;
}

/** The part of the device settings that the device's plug-in draws. It sees its own changes, not later ones of the device. */
export class PluginConfigureUiHost extends StoreConnectedPage<PluginConfigureUiHostProps, State> {
  constructor(props: PluginConfigureUiHostProps) {
    super(props);
    const { device, deviceConfigChanges, capabilityConfigChanges, tagChanges } = props;
    const deviceConfig = cloneDeep(device.config);
    for (const [name, value] of Object.entries(deviceConfigChanges)) {
      if (name in deviceConfig) deviceConfig[name] = value;
    }
    this.state = {
      deviceInfo: Object.entries(capabilityConfigChanges).reduce<InfoRecord[]>(
        (records, [name, value]) => withChange(records, { name, value }),
        cloneDeep(getAllConfigs(device.id)),
      ),
      deviceTags: { ...cloneDeep(device.tags), ...tagChanges },
      deviceConfig,
      errors: {},
    };
    this.connect('error', ({ data }) => ({ errors: data }));
  }

  #onStateChange = (change: ConfigChange) => {
    this.setState(({ deviceInfo }) => ({ deviceInfo: withChange(deviceInfo, change) }));
    this.props.onStateChangeEvent(change);
  };

  #onTagChange = (change: NamedValue) => {
    this.setState(({ deviceTags }) => ({ deviceTags: { ...deviceTags, [change.name]: change.value } }));
    this.props.onTagChangeEvent(change);
  };

  #onDeviceConfigChange = (change: NamedValue | NamedValue[]) => {
    if (!Array.isArray(change)) {
      this.setState(({ deviceConfig }) => ({
        deviceConfig: { ...deviceConfig, [change.name]: change.value },
      }));
    }
    this.props.onDeviceConfigChangeEvent([change].flat());
  };

  #onCustomDataChange = (change: NamedValue | NamedValue[]) =>
    this.props.onCustomDataChangeEvent([change].flat());

  override render() {
    const { device, customDataForConfigureUI, setCustomDeleteDeviceDialogTexts } = this.props;
    const { errors, ...copies } = this.state;
    const ConfigureUi = entityCache.devicePluginByDeviceId.get(device.id)?.supportedDevice?.ConfigureUi?.Js;
    if (!ConfigureUi) return null;
    return (
      <PluginBoundary>
        <ConfigureUi
          {...copies}
          deviceId={device.id}
          localisationMetadata={getLocalisationMetaData(device)}
          customData={customDataForConfigureUI}
          disableControls={errors[device.id]}
          onStateChangeEvent={this.#onStateChange}
          onTagChangeEvent={this.#onTagChange}
          onDeviceConfigChangeEvent={this.#onDeviceConfigChange}
          onCustomDataChangeEvent={this.#onCustomDataChange}
          setCustomDeleteDeviceDialogTexts={setCustomDeleteDeviceDialogTexts}
        />
      </PluginBoundary>
    );
  }
}
