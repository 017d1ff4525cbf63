/*
 * Draws what devices show in the app: sliders on their pages, settings forms, and the mode line
 * and button of a heating tile. The app calls the page functions with the current values, and
 * edits go back through callbacks in the same props; only the reminder also keeps local state. The
 * sensitivity spans two pages: a button in the motion settings leads to its own page, which hands
 * the choice to the app, and sensitivityOf looks for it among the unsaved changes.
 */
import { useState } from 'react';
import type {
  PageControlProps,
  SettingsPageProps,
  TileControlProps,
} from '../../../src/records/componentProps.ts';
import type { SummaryEntry, SupportedDevice } from '../../../src/records/pluginRecord.ts';
import type { CapabilityConfig } from '../../../src/records/records.ts';
import type { SliderProps } from '../../../src/ui/sliders/slider.tsx';
import { components, core, shared } from './host.ts';
import { OpenWindows } from './openWindows.tsx';
import type { Words } from './wording.ts';

const { Slider, InputField, RadioButtonList, SwitchSelectBox, Header } = components;

const say = (tag: string): string => core.localize(tag);

type Look = Partial<SliderProps> & { type: string; state: string; title: string };

/**
 * The rest of the look is spread after the defaults, so a look that brings its own range, step or
 * onChange replaces the one set here.
 */
function LevelSlider({
  look: { type, state, title, ...look },
  ...control
}: PageControlProps & { look: Look }) {
  // The limits come from the first capability of this type, and each falls back on its own:
  // minTemperature 6 without a maxTemperature gives 6 to 100. A minimum of 0 is kept, as ??
  // replaces only null and undefined.
  const { minTemperature, maxTemperature } =
    control.deviceCapabilities.find((capability) => capability.type === type)?.config ?? {};
  return (
    <div className="list_item">
      <Slider
        dataObject={control.deviceInfo}
        propertyName={state}
        capabilityType={type}
        displayName={title}
        localisationMetadata={control.localisationMetadata}
        range={{ min: [minTemperature ?? 0], max: [maxTemperature ?? 100] }}
        step={1}
        onChange={control.onStateChangeEvent}
        {...look}
      />
    </div>
  );
}

/** The page of a device has room for sliders. */
export const sliderControl = (...looks: Look[]): SupportedDevice['PropertiesUi'] => ({
  // The capability type is the key, so each look of one page needs a type of its own.
  Js: (props) => looks.map((look) => <LevelSlider key={look.type} look={look} {...props} />),
});

/** Whoever finds the target low also finds the open window. */
export const targetControl = (look: Look): SupportedDevice['PropertiesUi'] => ({
  Js: (props) => (
    <>
      <LevelSlider look={look} {...props} />
      <OpenWindows deviceId={props.deviceId} />
    </>
  ),
});

/** One for each heating circuit. */
export const circuitControl = (look: Look): SupportedDevice['PropertiesUi'] => ({
  // All circuits share one type, so here the capabilityId is the key; it also goes into the look
  // and from there to the Slider. Without a matching capability there is no slider.
  Js: (props) =>
    props.deviceCapabilities
      .filter(({ type }) => type === look.type)
      .map(({ capabilityId, config }) => {
        // The tag is put into words before the number is added: with circuitId 2, the text "Floor"
        // becomes "Floor 2".
        const title = `${say(look.title)} ${config.circuitId}`;
        return <LevelSlider key={capabilityId} look={{ ...look, capabilityId, title }} {...props} />;
      }),
});

/** That of a lamp. */
export const lightLook = {
  unit: '%',
  sliderType: 'with_bg with_effect brightness',
  colorType: 'brightness',
};

/**
 * Asks whether the name is present, not whether its value is truthy, so a setting of false or 0 is
 * found too. With no such record the result is undefined.
 */
const settingOf = (records: CapabilityConfig[], name: string) =>
  records.find(({ config }) => name in config)?.config[name];

const pause = { name: 'pauseSeconds', capabilityType: 'MotionDetectionSensor' };
/**
 * Both ends count: 30 and 300 are valid, 29 and 301 are not. Text that is no number becomes NaN,
 * which fails both comparisons.
 */
const isPauseValid = (seconds: number): boolean => seconds >= 30 && seconds <= 300;

/** How often a motion detector reports, and on a page of its own how closely it looks. */
export const motionSettings: SupportedDevice['ConfigureUi'] = {
  Js: ({ deviceId, deviceInfo, onStateChangeEvent }) => {
    // A new number is handed on even when it is out of range: 20 goes out as value 20 with isValid
    // false. An emptied field becomes 0 and is invalid as well.
    const seconds = settingOf(deviceInfo, pause.name);
    return (
      <>
        <InputField
          labelHtml={say('PauseLabel')}
          inputValue={String(seconds)}
          inputControlRegExp={/^\d*$/}
          smallTextOnRight={say('Seconds')}
          hasError={!isPauseValid(Number(seconds))}
          errorMessage={say('PauseError')}
          onChange={({ value }) =>
            onStateChangeEvent({ ...pause, value: Number(value), isValid: isPauseValid(Number(value)) })
          }
        />
        <button
          type="button"
          className="button_square positive secondary"
          style={{ marginTop: 'var(--space-4)' }}
          onClick={() => core.links.goTo(`/additionalSettings/${deviceId}/sensitivity`)}
        >
          {say('Sensitivity')}
        </button>
      </>
    );
  },
};

/** What was chosen here and is still to be saved, else what the device has. */
function sensitivityOf(deviceId: string) {
  const { getCapabilityByDeviceIdAndCapabilityType } = shared.sharedCapabilities();
  const edits = shared.DeviceSettings().getUnsavedChangesRef().getCurrent('capabilityConfigChanges');
  const stored = getCapabilityByDeviceIdAndCapabilityType(deviceId, pause.capabilityType)?.config;
  // Edits are spread last so that they win: stored "low" and an unsaved "high" give "high". Either
  // may be undefined, which adds nothing.
  return { ...stored, ...edits }.sensitivity;
}

/** A choice closes the page; the device settings save it. */
export const sensitivityPage = ({ device, doneCallbackFunction }: SettingsPageProps) => (
  <>
    <Header localisedTitle={say('Sensitivity')} onClick={() => doneCallbackFunction()} />
    <div className="main_content">
      <RadioButtonList
        selected={sensitivityOf(device.id)}
        items={['low', 'medium', 'high'].map((value) => ({ value, label: say(`Sensitivity_${value}`) }))}
        onChange={({ value }) => doneCallbackFunction({ capabilityConfig: { sensitivity: value } })}
      />
    </div>
  </>
);

/**
 * sensitivityPage builds the last three tags from its values, so a new level needs an entry here
 * too. PauseError repeats the limits of isPauseValid and has to change with them.
 */
export const motionWords: Words = {
  PauseLabel: ['Pause between two detections', 'Pause zwischen zwei Meldungen'],
  PauseError: ['Between 30 and 300 seconds', 'Zwischen 30 und 300 Sekunden'],
  Seconds: ['seconds', 'Sekunden'],
  Sensitivity: ['Sensitivity', 'Empfindlichkeit'],
  Sensitivity_low: ['Low: pets may pass', 'Niedrig: Haustiere dürfen vorbei'],
  Sensitivity_medium: ['Medium', 'Mittel'],
  Sensitivity_high: ['High: notices every step', 'Hoch: bemerkt jeden Schritt'],
};

/** Where the camera is found, and how the unit signs in there. */
export const cameraSettings: SupportedDevice['ConfigureUi'] = {
  Js: ({ deviceConfig, customData, onDeviceConfigChangeEvent }) => {
    // A field is marked only if a check of that name is there and failed, so an empty list refuses
    // nothing. With the results of validateCamera for the password "wrong", only the password
    // field shows its error.
    const isRefused = (name: string) => customData.some((check) => check.name === name && !check.value);
    const edit = (name: string) => (change: { value: string }) =>
      onDeviceConfigChangeEvent({ name, value: change.value });
    return (
      <>
        <InputField
          labelHtml={say('CameraIp')}
          inputValue={deviceConfig.IP}
          ignoreLocalization
          doNotPropagateChange
          hasError={isRefused('isIpValid')}
          errorMessage={say('CameraIpError')}
          onChange={edit('IP')}
        />
        <InputField
          labelHtml={say('CameraUser')}
          inputValue={deviceConfig.username}
          ignoreLocalization
          isExact
          doNotPropagateChange
          onChange={edit('username')}
        />
        <InputField
          labelHtml={say('CameraPassword')}
          inputValue={deviceConfig.password ?? ''}
          isPasswordInput
          showFakePasswordPattern
          hasError={isRefused('isPasswordValid')}
          errorMessage={say('CameraPasswordError')}
          onChange={edit('password')}
        />
      </>
    );
  },
};

/** Every password is right except "wrong". */
export const validateCamera = async (_ip: string, password?: string) => [
  { name: 'isIpValid', value: true },
  { name: 'isPasswordValid', value: password !== 'wrong' },
];

export const cameraWords: Words = {
  CameraIp: ['Address in your network', 'Adresse in Ihrem Netzwerk'],
  CameraIpError: ['Another camera has this address.', 'Eine andere Kamera hat diese Adresse.'],
  CameraUser: ['User name', 'Benutzername'],
  CameraPassword: ['Password', 'Passwort'],
  CameraPasswordError: [
    'The camera does not accept this password.',
    'Die Kamera nimmt dieses Passwort nicht an.',
  ],
};

/** A reminder that the plug-in saves itself. */
export const reminderSettings = (
  save: (deviceId: string, isOn: boolean) => Promise<unknown>,
): SupportedDevice['ConfigureUi'] => ({
  Js: ({ deviceInfo, onCustomDataChangeEvent }) => {
    // The app keeps the edit, also over a visit to another page; the plug-in shows it until it is saved.
    const [edit, setEdit] = useState<unknown>(
      () => shared.DeviceSettings().getUnsavedChanges().custom.reminder,
    );
    return (
      <div style={{ marginTop: 'var(--space-4)' }}>
        <SwitchSelectBox
          value="reminder"
          label={say('ReminderLabel')}
          checked={Boolean(edit ?? settingOf(deviceInfo, 'reminder'))}
          onChange={({ status }) => {
            // The local state redraws the switch at once, while the event gives the edit to the
            // app. Switching off sets false, which ?? keeps, so a stored true doesn't show
            // through.
            setEdit(status);
            onCustomDataChangeEvent({ name: 'reminder', value: status });
          }}
        />
      </div>
    );
  },
  // Stands outside the component and can't see its state, so the value comes from the changes that
  // the app passes in.
  JsSaveFunction: ({ device, changes }) => save(device.id, changes.reminder),
});

/**
 * Takes the first state of any record that has an operationMode. Without one the result is
 * undefined, and both parts of the summary below draw nothing.
 */
const modeOf = ({ deviceInfo }: TileControlProps) =>
  deviceInfo.flatMap(({ state }) => state).find(({ stateEntity }) => 'operationMode' in stateEntity)
    ?.stateEntity.operationMode?.value;

/** The mode of a heating system: a text of the plug-in's own, and a button that changes it. */
export const modeSummary: SummaryEntry[] = [
  {
    DisplayType: 'Custom',
    // Anything but "Auto" reads as manual. The result is a table body, so it has to be placed
    // inside a table.
    CustomTextJsPage: (props) => {
      const mode = modeOf(props);
      return (
        mode && (
          <tbody>
            <tr>
              <td>{say(mode === 'Auto' ? 'ModeAuto' : 'ModeManual')}</td>
            </tr>
          </tbody>
        )
      );
    },
  },
  {
    DisplayType: 'Custom',
    CustomControlJsPage: (props) => {
      const mode = modeOf(props);
      // "Auto" leads to "Manu" and whatever else to "Auto". The button keeps no mode itself: it
      // follows the one in the props.
      const next = mode === 'Auto' ? 'Manu' : 'Auto';
      return (
        mode && (
          <button
            type="button"
            className="button_on_off"
            onClick={() => props.onStateChangeEvent({ name: 'operationMode', value: next })}
          >
            {say('ChangeMode')}
          </button>
        )
      );
    },
  },
];
