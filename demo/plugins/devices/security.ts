/*
 * Declares the plug-ins for motion detectors, smoke detectors, water sensors and cameras. Each
 * exported function builds its plug-in through `devicePlugin` when it is called, while `motion`,
 * `cameraFacts` and the small helpers exist from the moment the module loads. Most parts refer to
 * each other by strings: a report repeats the type and state of a capability, and values, facts
 * and labels name tags whose texts stand in `words`, English first and German second. Whoever
 * renames a state or a tag has to follow it through all these places.
 */
import { deviceVocabulary } from '../../../src/config/deviceVocabulary.ts';
import type { InfoProperty } from '../../../src/records/pluginRecord.ts';
import { flagSensor, level, light } from '../parts/capabilities.ts';
import { devicePlugin, type Kind } from '../parts/devicePlugin.ts';
import {
  cameraSettings,
  cameraWords,
  motionSettings,
  motionWords,
  sensitivityPage,
  validateCamera,
} from '../parts/deviceUi.tsx';
import { core } from '../parts/host.ts';
import { curve, gallery, happenings } from '../parts/reports.ts';
import { onlyUse, typeCategories } from '../parts/uses.ts';

/**
 * Both the `product` of three plug-ins and the start of their devices' uids, so the two can't
 * drift apart.
 */
const { WENRA_DEVICES: wenra } = deviceVocabulary.PRODUCT_TYPE;

/**
 * What both motion detectors have in common. The motion state is a count and not a flag, so there
 * is no value that a rule could compare it with: the one trigger reacts to every change, and there
 * are no conditions. Brightness goes through `level`, which takes 0 to 100 as the range for
 * `Percent`. `light` replaces four of its six phrases; the two for a range stay "gets between" and
 * "is between". Of the two capabilities, just the brightness brings a `summary` for the tile.
 */
const motion: Kind = {
  icon: 'motion',
  uses: typeCategories('TCMotionId'),
  capabilities: [
    {
      interaction: {
        CapabilityClass: 'MotionDetection',
        CapabilityType: 'MotionDetectionSensor',
        StateName: 'motionDetectedCount',
        Description: 'MotionDetectionDesc',
        EventType: 'StateChanged',
        Triggers: [{ Id: 'WhenStateChanges', NoUiValue: true }],
        Conditions: [],
      },
      words: {
        MotionDetection: ['Motion', 'Bewegung'],
        MotionDetectionDesc: ['When somebody moves', 'Wenn sich jemand bewegt'],
        WhenStateChanges: ['detects motion', 'Bewegung erkennt'],
      },
    },
    level({
      type: 'LuminanceSensor',
      state: 'luminance',
      klass: 'Luminance',
      name: ['Ambient light', 'Umgebungslicht'],
      about: ['How bright it is around a motion detector', 'Wie hell es um einen Bewegungsmelder ist'],
      compared: light,
      unit: 'Percent',
      summary: { DisplayText: 'Luminance' },
    }),
  ],
  reports: [
    happenings(
      'MotionDetectionSensor',
      'motionDetectedCount',
      ['Motion', 'Bewegung'],
      ['Motion seen', 'Bewegung erkannt'],
      'list',
      // The sensor counts; each count is one event, as high as the others.
      { DataFunction: (activities) => activities.map((each) => ({ ...each, dataValue: 'true' })) },
    ),
    curve('LuminanceSensor', undefined, ['Ambient light', 'Umgebungslicht'], '%'),
  ],
  more: { ConfigureUi: motionSettings, JsPages: { sensitivity: sensitivityPage } },
};

/**
 * Both models spread the same `motion`, so they share its arrays and its `more` object: a change
 * made to one of these in place would show in the other. The spread comes last, which means that a
 * `uid` or `name` added to `motion` would replace those written here.
 */
export const motionDetectors = () =>
  devicePlugin({
    name: ['Motion detectors', 'Bewegungsmelder'],
    product: wenra,
    category: 'CategorySecurity',
    devices: [
      { uid: `${wenra}.DYZ.1.0`, name: ['Motion detector', 'Bewegungsmelder'], ...motion },
      { uid: `${wenra}.DYZE.1.0`, name: ['Outdoor motion detector', 'Bewegungsmelder außen'], ...motion },
    ],
    words: motionWords,
  });

/** Seen from afar, as what is open or unlocked. */
const alarm = (text: string) => `<b class="value active" style="color: var(--danger)">${text}</b>`;

/**
 * `flagSensor` makes three triggers (smoke, all-clear, either of them) and two conditions out of
 * this; without `staysTrue` there is none for an alarm that lasts. It brings the words for its
 * class and its behaviours, but not for the two values, which is why `Smoke` and `AllClear` get
 * theirs at the end. When `isSmokeAlarm` is true, the tag is `Smoke` and its text is bold and in
 * the danger colour; when it is false, the text is plain.
 */
export const smokeDetector = () =>
  devicePlugin({
    name: ['Smoke detector', 'Rauchmelder'],
    product: wenra,
    category: 'CategorySecurity',
    devices: [
      {
        uid: `${wenra}.SmokeDetector.1.0`,
        name: ['Smoke detector', 'Rauchmelder'],
        icon: 'smoke',
        uses: onlyUse('TCSecurityId', 'TSmokeDetectorId'),
        capabilities: [
          flagSensor({
            type: 'SmokeDetectorSensor',
            state: 'isSmokeAlarm',
            klass: 'SmokeDetection',
            name: ['Smoke', 'Rauch'],
            about: ['When a detector raises the alarm', 'Wenn ein Melder Alarm gibt'],
            values: { true: 'Smoke', false: 'AllClear' },
            turnsTrue: ['WhenSmoke', ['raises the alarm', 'Alarm gibt']],
            turnsFalse: ['WhenSmokeGone', ['gives the all-clear', 'Entwarnung gibt']],
            changes: ['raises the alarm or gives the all-clear', 'Alarm oder Entwarnung gibt'],
            isTrue: ['WhileSmoke', ['detects smoke', 'Rauch erkennt']],
            isFalse: ['WhileNoSmoke', ['detects no smoke', 'keinen Rauch erkennt']],
          }),
        ],
        reports: [
          happenings(
            'SmokeDetectorSensor',
            'isSmokeAlarm',
            ['Alarms', 'Alarme'],
            ['Smoke detected', 'Rauch erkannt'],
            'event',
          ),
        ],
      },
    ],
    words: { Smoke: [alarm('Smoke!'), alarm('Rauch!')], AllClear: ['All clear', 'Alles in Ordnung'] },
  });

/**
 * Needed twice, as the uid of the device and in its `PredefinedRequiredDevices`, where the key
 * `LeakDetection` repeats the `klass` of the capability.
 */
const leakSensor = `${wenra}.WLS.1.0`;

/** Nobody in the demo home has one yet. */
export const leakSensors = () =>
  devicePlugin({
    name: ['Water sensors', 'Wassermelder'],
    product: wenra,
    category: 'CategorySecurity',
    devices: [
      {
        uid: leakSensor,
        name: ['Water sensor', 'Wassermelder'],
        icon: 'water',
        uses: onlyUse('TCSecurityId', 'TWaterSensorId'),
        capabilities: [
          flagSensor({
            type: 'LeakageSensor',
            state: 'isWet',
            klass: 'LeakDetection',
            name: ['Water', 'Wasser'],
            about: ['When there is water on the floor', 'Wenn Wasser auf dem Boden ist'],
            values: { true: 'Wet', false: 'Dry' },
            turnsTrue: ['WhenWet', ['finds water', 'Wasser findet']],
            turnsFalse: ['WhenDry', ['gets dry again', 'wieder trocken wird']],
            changes: ['gets wet or dry', 'nass oder trocken wird'],
            isTrue: ['WhileWet', ['is wet', 'nass ist']],
            isFalse: ['WhileDry', ['is dry', 'trocken ist']],
          }),
        ],
        more: { PredefinedRequiredDevices: { LeakDetection: [leakSensor] } },
      },
    ],
    words: { Wet: [alarm('Water!'), alarm('Wasser!')], Dry: ['Dry', 'Trocken'] },
  });

/**
 * A function, so that the text is looked up with each call and not once when the module loads. Any
 * truthy value reads as on, even the string "false"; undefined and null read as off.
 */
const onOrOff = (value: unknown) => core.localize(value ? 'On' : 'Off');
/**
 * A value that is missing counts as false here too: undefined gives `CameraSilent`, "Does not
 * answer".
 */
const answers = (value: unknown) => core.localize(value ? 'CameraReachable' : 'CameraSilent');

/** One from each source that the app knows, the model apart. */
const cameraFacts: InfoProperty[] = [
  { DisplayName: 'CameraPlace', PropertySource: 'FriendlyName' },
  { DisplayName: 'CameraUser', PropertySource: 'DeviceConfig', PropertyName: 'username' },
  {
    DisplayName: 'CameraState',
    PropertySource: 'DeviceState',
    PropertyName: 'isReachable',
    ProcessData: answers,
  },
  {
    DisplayName: 'CameraRecords',
    PropertySource: 'CapabilityState',
    PropertyName: 'isRecording',
    CapabilityType: 'CameraActuator',
    ProcessData: onOrOff,
  },
  { DisplayName: 'CameraResolution', PropertySource: 'CapabilityConfig', PropertyName: 'resolution' },
  { DisplayName: 'CameraPictures', PropertySource: 'Link', Url: '/imageArchive', Title: 'CameraAll' },
];

/**
 * Unlike the other plug-ins here, this one has a product name of its own and is an `AddIn`. The
 * device declares no `capabilities`; its facts and its gallery refer to `CameraActuator` by name.
 * `GetFriendlyName` puts "At" or "Unter" before the IP, but passes an empty or undefined one on as
 * it is, so that the word never stands alone. `cameraWords` is spread first: a tag repeated below
 * it takes the text given here. `CustomSerialNumberLabel` holds a tag as well, not the label
 * itself.
 */
export const cameras = () =>
  devicePlugin({
    name: ['Cameras', 'Kameras'],
    product: 'DemoCamera.ORX',
    type: 'AddIn',
    category: 'CategorySecurity',
    devices: [
      {
        uid: 'DemoCamera.ORX.Camera.1.0',
        name: ['Camera', 'Kamera'],
        icon: 'camera',
        uses: typeCategories('TCCameraId'),
        facts: cameraFacts,
        more: {
          IsCamera: true,
          ConfigureUi: cameraSettings,
          PluginInfo: { GetFriendlyName: ({ IP }) => IP && `${core.localize('At')} ${IP}` },
        },
        reports: [gallery('CameraActuator', ['Pictures', 'Bilder'])],
      },
    ],
    words: {
      ...cameraWords,
      At: ['At', 'Unter'],
      CameraSerial: ['Number below the camera', 'Nummer unter der Kamera'],
      CameraPlace: ['In your network', 'In Ihrem Netzwerk'],
      CameraRecords: ['Recording', 'Aufnahme'],
      CameraResolution: ['Resolution', 'Auflösung'],
      CameraState: ['Connection', 'Verbindung'],
      CameraReachable: ['Answers', 'Antwortet'],
      CameraSilent: ['Does not answer', 'Antwortet nicht'],
      CameraPictures: ['Pictures', 'Bilder'],
      CameraAll: ['All pictures', 'Alle Bilder'],
    },
    more: { ValidateSettings: validateCamera, CustomSerialNumberLabel: 'CameraSerial' },
  });
