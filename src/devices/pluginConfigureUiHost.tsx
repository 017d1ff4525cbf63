import { cloneDeep, isEqual } from 'es-toolkit';
import { getAllConfigs } from '../data/domain/capabilityConfigLookups.ts';
import { getPropertyStateName } from '../data/domain/capabilityStateHelpers.ts';
import { getLocalisationMetaData } from '../data/domain/deviceMetadataHelpers.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { PluginBoundary } from '../plugins/pluginBoundary.tsx';
import type { ConfigChange, NamedValue } from '../records/componentProps.ts';
import type { CapabilityConfig, Device } from '../records/records.ts';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';

export interface PluginConfigureUiHostProps {
  device: Device;
  /** Unsaved edits, so that the plug-in's part shows them again after a side step. */
  deviceConfigChanges: Record<string, unknown>;
  /** These also while they are being made: the page knows which capabilities each one is for. */
  settingChanges: ConfigChange[];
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

/** What the user has changed since the page opened, or had changed before a side step. */
interface Edits {
  tags: Record<string, unknown>;
  config: Record<string, unknown>;
}

interface State {
  edits: Edits;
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

interface Source {
  infos: CapabilityConfig[];
  device: Device;
  edits: Edits;
  settings: ConfigChange[];
}

/** The device as it is now, with the edits laid over it. */
const withEdits = ({ infos, device, edits, settings }: Source) => ({
  deviceInfo: settings.reduce<InfoRecord[]>(withChange, infos),
  deviceTags: { ...device.tags, ...edits.tags },
  deviceConfig: { ...device.config, ...edits.config },
});

/** The part of the device settings that the device's plug-in draws. */
export class PluginConfigureUiHost extends StoreConnectedPage<PluginConfigureUiHostProps, State> {
  #source?: Source;
  /** Made anew only when something in them has changed: a plug-in may begin anew with each new record. */
  #copies?: ReturnType<typeof withEdits>;

  constructor(props: PluginConfigureUiHostProps) {
    super(props);
    const { deviceConfigChanges, tagChanges } = props;
    this.state = { edits: { tags: tagChanges, config: deviceConfigChanges }, errors: {} };
    this.connect('error', ({ data }) => ({ errors: data }));
    this.observe('capabilities', () => this.forceUpdate());
  }

  #getCopies() {
    const { device, settingChanges: settings } = this.props;
    const source = { infos: getAllConfigs(device.id), device, edits: this.state.edits, settings };
    if (!this.#copies || !isEqual(source, this.#source)) {
      this.#source = cloneDeep(source);
      this.#copies = withEdits(cloneDeep(source));
    }
    return this.#copies;
  }

  #edit(change: (edits: Edits) => Partial<Edits>): void {
    this.setState(({ edits }) => ({ edits: { ...edits, ...change(edits) } }));
  }

  #onTagChange = (change: NamedValue) => {
    this.#edit(({ tags }) => ({ tags: { ...tags, [change.name]: change.value } }));
    this.props.onTagChangeEvent(change);
  };

  #onDeviceConfigChange = (change: NamedValue | NamedValue[]) => {
    if (!Array.isArray(change)) {
      this.#edit(({ config }) => ({ config: { ...config, [change.name]: change.value } }));
    }
    this.props.onDeviceConfigChangeEvent([change].flat());
  };

  #onCustomDataChange = (change: NamedValue | NamedValue[]) =>
    this.props.onCustomDataChangeEvent([change].flat());

  override render() {
    const { device, customDataForConfigureUI, onStateChangeEvent, setCustomDeleteDeviceDialogTexts } =
      this.props;
    const { errors } = this.state;
    const ConfigureUi = entityCache.devicePluginByDeviceId.get(device.id)?.supportedDevice?.ConfigureUi?.Js;
    if (!ConfigureUi) return null;
    return (
      <PluginBoundary>
        <ConfigureUi
          {...this.#getCopies()}
          deviceId={device.id}
          localisationMetadata={getLocalisationMetaData(device)}
          customData={customDataForConfigureUI}
          disableControls={errors[device.id]}
          onStateChangeEvent={onStateChangeEvent}
          onTagChangeEvent={this.#onTagChange}
          onDeviceConfigChangeEvent={this.#onDeviceConfigChange}
          onCustomDataChangeEvent={this.#onCustomDataChange}
          setCustomDeleteDeviceDialogTexts={setCustomDeleteDeviceDialogTexts}
        />
      </PluginBoundary>
    );
  }
}
