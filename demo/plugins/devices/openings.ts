/*
 * Declares the plug-ins for window and door sensors, roller shutters and a door lock. The sensors
 * share one kind under two products. A shutter is steered in three ways: by a level, by a stop
 * action for rules, and by the buttons of its tile, which call ramp. The lock sends its commands
 * directly, and its message about a jammed bolt offers lockAgain, which checks the real state when
 * the answer is lost. What the devices are told goes through act, with the product as the
 * namespace.
 */
import { deviceVocabulary } from '../../../src/config/deviceVocabulary.ts';
import { errorCodes } from '../../../src/config/errorCodes.ts';
import type { DeviceActivity } from '../../../src/records/reportRecords.ts';
import { adjustable, type Capability, flagSensor, level } from '../parts/capabilities.ts';
import { devicePlugin, type Kind } from '../parts/devicePlugin.ts';
import { sliderControl } from '../parts/deviceUi.tsx';
import { act, core, shared } from '../parts/host.ts';
import { happenings, steps, wordList } from '../parts/reports.ts';
import { onlyUse, typeCategories } from '../parts/uses.ts';

const { WENRA_DEVICES: wenra, HALVEX_BLE: halvex, SMART_MULTLOCK: lock } = deviceVocabulary.PRODUCT_TYPE;
/**
 * After these two, the command may have arrived all the same; lockAgain treats them apart from
 * other errors.
 */
const { brokenPipe, serviceTimeout } = errorCodes;

/**
 * The same kind for radio and Bluetooth sensors: it may be used for a door or a window, and its
 * texts fit both. Its report lists the openings.
 */
const sensor: Kind = {
  icon: 'window',
  uses: [...onlyUse('TCDoorId', 'TDoorId'), ...typeCategories('TCWindowId')],
  capabilities: [
    flagSensor({
      type: 'WindowDoorSensor',
      state: 'isOpen',
      klass: 'OpenCloseDetection',
      name: ['Opening', 'Öffnung'],
      about: ['Doors and windows, open or closed', 'Türen und Fenster, offen oder geschlossen'],
      values: { true: 'Open', false: 'Closed' },
      turnsTrue: ['WhenBeingOpened', ['opens', 'geöffnet wird']],
      turnsFalse: ['WhenBeingClosed', ['closes', 'geschlossen wird']],
      changes: ['opens or closes', 'geöffnet oder geschlossen wird'],
      isTrue: ['WhileOpen', ['is open', 'offen ist']],
      isFalse: ['WhileClosed', ['is closed', 'geschlossen ist']],
      staysTrue: ['WhenOpenForLonger', ['is open for longer than', 'länger offen ist als']],
    }),
  ],
  reports: [
    happenings('WindowDoorSensor', 'isOpen', ['Openings', 'Öffnungen'], ['Opened', 'Wurde geöffnet'], 'list'),
  ],
};

/**
 * Differs from bluetoothDoors in product, uid and names; what the sensor can do is the same.
 */
export const windows = () =>
  devicePlugin({
    name: ['Window and door sensors', 'Fenster- und Türsensoren'],
    product: wenra,
    category: 'CategoryOpenings',
    devices: [{ uid: `${wenra}.DZL.1.0`, name: ['Window sensor', 'Fenstersensor'], ...sensor }],
  });

/**
 * A separate plug-in, because its devices belong to the other product.
 */
export const bluetoothDoors = () =>
  devicePlugin({
    name: ['Bluetooth door sensors', 'Bluetooth-Türsensoren'],
    product: halvex,
    category: 'CategoryOpenings',
    devices: [
      { uid: `${halvex}.BT-DZL.1.0`, name: ['Bluetooth door sensor', 'Bluetooth-Türsensor'], ...sensor },
    ],
  });

/** A shutter runs until its end or a second press; the plug-in drives it itself. */
function ramp(capabilityId: string | undefined, direction: 1 | 0 | -1): void {
  // Without a capability there is nothing to move, and nothing is sent.
  if (!capabilityId) return;
  // 0 stops the run, 1 sends 'RampUp' and -1 sends 'RampDown'. Stopping takes no parameter.
  const sent =
    direction === 0
      ? act('StopRamp', capabilityId, wenra)
      : act('StartRamp', capabilityId, wenra, { rampDirection: direction > 0 ? 'RampUp' : 'RampDown' });
  // The tile goes back to the last known value by itself.
  sent.catch(() => {});
}

/**
 * In milliseconds, as the differences of Date.parse are.
 */
const minute = 60_000;

/** A run tells every step; only where it ended is worth a line. The newest comes first. */
const onlyEnds = (activities: DeviceActivity[]): DeviceActivity[] =>
  activities.filter(({ eventTime }, index) => {
    // With the newest first, the entry before this one happened later. The first entry has none
    // and is kept, as the latest known position.
    const next = activities[index - 1]?.eventTime;
    // Kept when the following event came more than a minute later. From 10:05:00, 10:00:20,
    // 10:00:10 and 10:00:00 the first two remain: 10:00:20 is followed after 4 min 40 s, the
    // others after 10 s each. A gap of exactly one minute still counts as the same run. The
    // neighbour is taken from the full list, so dropped entries count as well.
    return !next || Date.parse(next) - Date.parse(eventTime) > minute;
  });

/** Declared beside the position, for the same class: it takes no value. */
const stop: Capability = {
  actions: {
    CapabilityClass: 'ShutterLevel',
    CapabilityType: 'RollerShutterActuator',
    Description: 'ShutterLevelDesc',
    Actions: [{ Id: 'Stop', Name: 'Stop', ActionUrl: 'StopRamp', Namespace: wenra, NoUiValue: true }],
  },
  words: { Stop: ['stop', 'anhalten'] },
};

/**
 * The two ends get words and the rest a number: 0 is 'Closed', 100 is 'Open', 35 becomes '35 %'.
 * The state's name is not needed, as the shutter has this one value.
 */
function positionText(_state: string, level: number): string {
  if (level === 0) return core.localize('Closed');
  return level === 100 ? core.localize('Open') : `${level} %`;
}

/**
 * The level and stop are listed as two capabilities but share class and type, so they have to keep
 * the names 'ShutterLevel' and 'RollerShutterActuator' in common. The report passes its data
 * through onlyEnds.
 */
export const shutters = () =>
  devicePlugin({
    name: ['Roller shutters', 'Rollläden'],
    product: wenra,
    category: 'CategoryOpenings',
    devices: [
      {
        uid: `${wenra}.ULK2.1.0`,
        name: ['Shutter control', 'Rollladensteuerung'],
        icon: 'shutter',
        uses: typeCategories('TCShutterId'),
        capabilities: [
          adjustable(
            level({
              type: 'RollerShutterActuator',
              state: 'shutterLevel',
              klass: 'ShutterLevel',
              name: ['Position', 'Position'],
              about: ['Shutters: 0 % is closed, 100 % open', 'Rollläden: 0 % ist geschlossen, 100 % offen'],
              scale: ['How far open: 0 % is closed', 'Wie weit offen: 0 % ist geschlossen'],
              compared: {
                RisesAbove: ['opens to more than', 'höher fährt als'],
                FallsBelow: ['closes to less than', 'tiefer fährt als'],
                IsAbove: ['is open by more than', 'weiter offen ist als'],
                IsBelow: ['is open by less than', 'weniger offen ist als'],
              },
              unit: 'Percent',
              summary: { DisplayType: 'UpDownButtons', Max: 100, Min: 0, JsFunction: ramp },
            }),
            'MoveTo',
            ['move to', 'fahren auf'],
          ),
          stop,
        ],
        summary: [
          {
            DisplayType: 'Value',
            CapabilityType: 'RollerShutterActuator',
            Property: 'shutterLevel',
            // The page has a slider for it.
            ExtendedView: 'False',
          },
        ],
        more: {
          FormatValue: positionText,
          PropertiesUi: sliderControl({
            type: 'RollerShutterActuator',
            state: 'shutterLevel',
            title: 'ShutterLevel',
            unit: '%',
          }),
        },
        reports: [
          steps('RollerShutterActuator', 'shutterLevel', ['Position', 'Position'], '%', {
            DefaultType: 'list',
            DataFunction: onlyEnds,
          }),
        ],
      },
    ],
  });

/** Milliseconds that a bolt needs at most. */
const boltTime = 3000;

/** The bolt did not reach the frame. */
async function lockAgain({ devices: [deviceId = ''] }: { devices: string[] }): Promise<unknown> {
  const { getCapabilityByDeviceIdAndCapabilityType, getCapabilityState } = shared.sharedCapabilities();
  // The message names its devices; the first one is taken to be the lock.
  const bolt = getCapabilityByDeviceIdAndCapabilityType(deviceId, 'DoorLock');
  if (!bolt) throw new Error('The lock is gone, or not loaded yet');
  try {
    // The await matters: without it a rejected command would leave the function past the catch
    // below.
    return await act('Lock', bolt.capabilityId, lock);
  } catch (error: any) {
    // Other errors are a real answer and go straight to the caller.
    if (![brokenPipe, serviceTimeout].includes(error.errorcode)) throw error;
    // Perhaps only the answer got lost.
    await new Promise((resolve) => setTimeout(resolve, boltTime));
    // Asked after the pause, so that a bolt still on its way has had time to arrive. If the state
    // says locked, the lost answer is forgotten and the call succeeds; otherwise the first error
    // is thrown, not a new one.
    const { lockState } = await getCapabilityState(bolt);
    if (!lockState?.value) throw error;
    return undefined;
  }
}

/**
 * The flag lockState is true when locked, and triggers, conditions and report all read it that way
 * round. Locking holds the commands, each called with the id of the capability.
 */
export const doorLock = () =>
  devicePlugin({
    name: ['Door lock', 'Türschloss'],
    product: lock,
    category: 'CategoryOpenings',
    devices: [
      {
        uid: `${lock}.ENTR.1.0`,
        name: ['Door lock', 'Türschloss'],
        icon: 'lock',
        uses: onlyUse('TCDoorId', 'TLockId'),
        summary: [{ DisplayType: 'Lock', CapabilityType: 'DoorLock' }],
        more: {
          Locking: {
            Lock: (capabilityId: string) => act('Lock', capabilityId, lock),
            // Without a PIN the parameter is left out altogether instead of being sent as
            // undefined. An empty text is still passed on as a PIN.
            Unlock: (capabilityId: string, pin?: string) =>
              act('Unlock', capabilityId, lock, pin === undefined ? {} : { pin }),
            // Sends a command like the other two and hands its promise back to the caller.
            GetPinLockState: (capabilityId: string) => act('GetPinLockState', capabilityId, lock),
          },
        },
        capabilities: [
          flagSensor({
            type: 'DoorLock',
            state: 'lockState',
            klass: 'DoorLock',
            name: ['Lock', 'Schloss'],
            about: ['The door is locked or unlocked', 'Die Tür ist verriegelt oder nicht'],
            values: { true: 'Locked', false: 'Unlocked' },
            turnsTrue: ['WhenLocked', ['gets locked', 'verriegelt wird']],
            turnsFalse: ['WhenUnlocked', ['gets unlocked', 'entriegelt wird']],
            changes: ['gets locked or unlocked', 'verriegelt oder entriegelt wird'],
            isTrue: ['WhileLocked', ['is locked', 'verriegelt ist']],
            isFalse: ['WhileUnlocked', ['is unlocked', 'entriegelt ist']],
          }),
        ],
        reports: [
          wordList('DoorLock', 'lockState', ['Lock', 'Schloss'], { true: 'Locked', false: 'Unlocked' }),
        ],
      },
    ],
    words: {
      Locked: ['Locked', 'Verriegelt'],
      Unlocked: ['Unlocked', 'Entriegelt'],
      LockTag: ['Lock', 'Verriegeln'],
      UnlockTag: ['Unlock', 'Entriegeln'],
      UnlockModalTitle: ['Unlock the door?', 'Tür entriegeln?'],
      UnlockModalBody: ['Anyone can come in then.', 'Danach kann jeder eintreten.'],
      UnlockModalConfirm: ['Unlock', 'Entriegeln'],
      UnlockModalCancel: ['Cancel', 'Abbrechen'],
      EnterPinModalTitle: ['Enter the PIN', 'PIN eingeben'],
      InvalidPin: ['Wrong PIN. Attempts left: {0}', 'Falsche PIN. Verbleibende Versuche: {0}'],
      TooManyAttemptsTitle: ['Too many attempts', 'Zu viele Versuche'],
      TooManyAttemptsBody: ['Try again in {0} min.', 'Versuchen Sie es in {0} min noch einmal.'],
      TooManyAttemptsButton: ['OK', 'OK'],
      JammedTitle: ['The door is not locked', 'Die Tür ist nicht verriegelt'],
      JammedBody: [
        '{DeviceName} could not close. Is the door shut?',
        '{DeviceName} konnte nicht schließen. Ist die Tür zu?',
      ],
      LockAgain: ['Lock again', 'Noch einmal verriegeln'],
      LeaveOpen: ['Leave it unlocked', 'Unverriegelt lassen'],
    },
    more: {
      Messages: {
        LockJammed: {
          Title: 'JammedTitle',
          Body: 'JammedBody',
          Icon: 'GR_Icons_Device_lock',
          TakeOver: true,
          ForceIndicator: true,
          Actions: [{ Name: 'LockAgain', OnAction: lockAgain }, { Name: 'LeaveOpen' }],
        },
      },
    },
  });
