/*
 * Carries out what the app or a rule orders in a home. An action enters through runAction, which
 * flattens its parameters and hands them to the function that the table holds for its type. Many
 * of these functions answer at once and leave the effect to the home's schedule, so a state
 * changes, and is reported, some time after the answer. What must outlast a single call, such as
 * ids already done or timers that can still be stopped, is kept per home in WeakMaps and goes when
 * the home goes.
 */
import { pickBy } from 'es-toolkit';
import { generalStatic } from '../../src/config/generalStatic.ts';
import type { StateMap } from '../../src/records/records.ts';
import type { ActionDto } from '../../src/records/ruleRecords.ts';
import { Refusal } from '../server/answers.ts';
import { findIn, type Home, idOfLink } from './home.ts';
import { endDiscovery, startDiscovery } from './inclusion.ts';
import { tellOffset } from './localTime.ts';
import { lockActions } from './lock.ts';
import { addUnitMessage, noteSent, sendNotice } from './messages.ts';
import { takePicture } from './pictures.ts';
import { utcOffset } from './unitKinds.ts';

type Values = Record<string, any>;
export type Run = (
  home: Home,
  targetId: string,
  values: Values,
  action: ActionDto,
  byRule: boolean,
) => unknown;

/** Ids of the last actions: one that comes twice is done once. */
const seen = new WeakMap<Home, Set<string>>();

/**
 * A lamp may be told to take some seconds. What the capability has no state for changes nothing. An app that sets a
 * state waits for the event, also when the state is the same; a rule then does nothing.
 */
function setState(home: Home, capabilityId: string, values: Values, byRule = false): object {
  const states = findIn(home.capabilityStates, capabilityId, 'capability');
  // Names without a state are dropped here, so a parameter like rampTime can come along in the
  // same values without being reported.
  const changes = pickBy(values, (_value, name) => name in states);
  // Setting a temperature also decides the mode, over any mode sent along: by hand it becomes
  // "Manu", by a rule "Auto". Capabilities without an operationMode are left alone.
  if ('pointTemperature' in changes && states.operationMode) {
    changes.operationMode = byRule ? 'Auto' : 'Manu';
  }
  // Seconds become milliseconds. The whole change comes at the end of the ramp, without steps
  // between: rampTime 2 reports once after 2300 ms, none after 300 ms.
  const rampTime = Number(values.rampTime ?? 0) * 1000;
  home.schedule.after(300 + rampTime, () => {
    // Compared when the timer fires, not when the action came, so a change in the meantime counts.
    const news = byRule ? pickBy(changes, (value, name) => states[name]?.value !== value) : changes;
    if (!byRule || Object.keys(news).length > 0) home.report(`/capability/${capabilityId}`, news);
  });
  return {};
}

/** The unit goes away and comes back, telling why. */
function leaveAndReturn(home: Home, reason: string, returned: () => void = () => {}): object {
  const unit = home.unitDevice;
  home.schedule.after(500, () => {
    // The reason goes out while the home still counts as connected. The way back starts from here,
    // so the unit returns 15.5 seconds after the call.
    home.send({ type: 'Disconnect', properties: { reason } });
    home.setConnected(false);
    home.schedule.after(15_000, () => {
      // Whoever asks the unit from now on finds the rooms of the old one.
      if (home.hasMoved && reason === 'SoftwareUpdate') home.endMove();
      home.setConnected(true);
      home.report(`/device/${unit.id}`, { lastReboot: new Date().toISOString() });
      returned();
    });
  });
  return {};
}

function updateSoftware(home: Home): object {
  const unit = home.unitDevice;
  const classic = unit.type === generalStatic.SHC_CLASSIC;
  // The name of the state, then its values in the order they are told. Both kinds of unit run
  // through the same steps with their own words.
  const [name, downloading, leaving, back] = classic
    ? ['OSState', 'Downloading', 'Rebooting', 'Rebooted']
    : ['operationStatus', 'updating', 'shuttingDown', 'active'];
  const tell = (state: string) => home.report(`/device/${unit.id}`, { [name]: state });
  const install = () => {
    const offered = String(home.deviceStates.get(unit.id)?.updateAvailable?.value ?? '');
    // The version is what follows the first hyphen: "X-1.2" gives "1.2". With nothing on offer the
    // text is empty, the part is undefined, and the unit merely restarts.
    const softwareVersion = offered.split('-')[1];
    if (softwareVersion) {
      unit.config.softwareVersion = softwareVersion;
      home.configure({ devices: [unit] });
      addUnitMessage(home, 'ShcUpdateCompleted', { version: offered });
    }
    tell(back);
  };
  home.schedule.after(500, () => tell(downloading));
  // The unit is told to leave after 5 seconds, is gone at 5.5 and back at 20.5. Only then does
  // install run, so the old version stands until the return.
  home.schedule.after(5000, () => {
    tell(leaving);
    leaveAndReturn(home, 'SoftwareUpdate', install);
  });
  return {};
}

function setTimeZone(home: Home, _id: string, { timeZone }: Values): object {
  try {
    // Called only because it throws for a zone it does not know. This comes before the
    // configuration is touched, so a refused zone changes nothing.
    utcOffset(timeZone);
  } catch {
    throw new Refusal('invalidParameter', `Unknown time zone ${timeZone}`);
  }
  const unit = home.unitDevice;
  unit.config.timeZone = timeZone;
  home.schedule.after(400, () => {
    home.configure({ devices: [unit] });
    tellOffset(home);
  });
  return {};
}

function forgetNetwork(home: Home): object {
  const unit = home.unitDevice;
  delete unit.config.wifiActiveSsid;
  home.schedule.after(400, () => {
    home.configure({ devices: [unit] });
    home.report(`/device/${unit.id}`, { inUseAdapter: 'eth', wifiIpAddress: '', wifiSignalStrength: 0 });
  });
  return {};
}

/**
 * The time in milliseconds at which logging ends, not its length, so that the minutes left count
 * down by themselves.
 */
const logging = new WeakMap<Home, number>();

function loggingConfig(home: Home): object {
  // Rounded up: 90 seconds left are told as 2 minutes. Expired or never set gives 0.
  const left = Math.max(0, Math.ceil(((logging.get(home) ?? 0) - Date.now()) / 60_000));
  return { properties: { DebugLog: left, NetworkLog: left } };
}

/** By the id of the capability; calling one keeps the device on. */
const offTimers = new WeakMap<Home, Map<string, () => void>>();

/** Switched on once more, it stays on for the whole time again. */
function switchOnFor(home: Home, capabilityId: string, { offDelaySeconds, ...on }: Values): object {
  const timers = offTimers.get(home) ?? new Map<string, () => void>();
  offTimers.set(home, timers);
  // The earlier switch-off must go first, or it would cut the new period short.
  timers.get(capabilityId)?.();
  const off = Object.fromEntries(Object.keys(on).map((name) => [name, false]));
  // Switching on and off both pass through the 300 ms of setState, so the delay between them stays
  // exact: with 120 seconds, on at 0.3 and off at 120.3.
  const end = home.schedule.after(Number(offDelaySeconds) * 1000, () => setState(home, capabilityId, off));
  timers.set(capabilityId, end);
  return setState(home, capabilityId, on);
}

/** Levels that move slowly, by the link of their capability; calling it stops the run. */
const ramps = new WeakMap<Home, Map<string, () => void>>();
/**
 * Per 250 ms, so the way from 0 to 100 takes 20 steps or 5 seconds.
 */
const rampStep = 5;

const endRamp = (home: Home, capabilityId: string) => ramps.get(home)?.get(capabilityId)?.();

const levelOf = (states: StateMap): string | undefined =>
  ['shutterLevel', 'dimLevel', 'brightness'].find((each) => each in states);

/** A motor that is stopped tells where it stands. */
function stopRamp(home: Home, capabilityId: string): object {
  endRamp(home, capabilityId);
  const states = findIn(home.capabilityStates, capabilityId, 'capability');
  const name = levelOf(states);
  if (name) home.report(`/capability/${capabilityId}`, { [name]: states[name]!.value });
  return {};
}

function startRamp(home: Home, capabilityId: string, { rampDirection }: Values): object {
  const states = findIn(home.capabilityStates, capabilityId, 'capability');
  const name = levelOf(states);
  if (!name) throw new Refusal('shcInvalidOperation', 'This device has no level');
  endRamp(home, capabilityId);
  // Any direction other than "RampUp" goes down.
  const step = rampDirection === 'RampUp' ? rampStep : -rampStep;
  const runs = ramps.get(home) ?? new Map<string, () => void>();
  ramps.set(home, runs);
  const move = () => {
    const level = Math.min(100, Math.max(0, Number(states[name]!.value) + step));
    if (level !== states[name]!.value) home.report(`/capability/${capabilityId}`, { [name]: level });
    // Each step stores its own timer under the same id, so endRamp finds the one that is pending.
    // At 0 or 100 the run ends: from 98 upwards there is one step, cut to 100.
    if (level > 0 && level < 100) runs.set(capabilityId, home.schedule.after(250, move));
  };
  runs.set(capabilityId, home.schedule.after(250, move));
  return {};
}

/** By action type; what the app posts for plug-ins comes here too. */
export const actions: Record<string, Run> = {
  // Not setState itself: its fourth parameter is byRule, where a Run gets the action, which would
  // count as true.
  SetState: (home, capabilityId, values, _action, byRule) => setState(home, capabilityId, values, byRule),
  SwitchOnWithOffTimer: switchOnFor,
  StartRamp: startRamp,
  StopRamp: stopRamp,
  ...lockActions,
  TakeSnapshot: (home, capabilityId) => {
    findIn(home.capabilities, capabilityId, 'capability');
    return { properties: takePicture(home, capabilityId) };
  },
  SendNotification: (home, _id, values) => {
    sendNotice(home, values);
    return {};
  },
  SendTextMessage: (home, _id, { text, phoneNumber }) => {
    noteSent(home, 'TextMessageSent', text, phoneNumber);
    return {};
  },
  SendMail: (home, _id, { text, address }) => {
    noteSent(home, 'MailSent', text, address);
    return {};
  },
  ActivateDeviceDiscovery: (home, _id, { product = '' }) => {
    startDiscovery(home, String(product).replace('/product/', ''));
  },
  DeactivateDeviceDiscovery: endDiscovery,
  TriggerSoftwareUpdate: updateSoftware,
  Restart: (home) => leaveAndReturn(home, 'DeviceReboot'),
  FactoryReset: (home) => leaveAndReturn(home, 'DeviceReboot'),
  SetTimeZone: setTimeZone,
  ForgetActiveNetwork: forgetNetwork,
  UpdateDevice: (home, _id, { device }) => {
    const id = idOfLink(String(device));
    findIn(home.devices, id, 'device');
    home.schedule.after(3000, () => {
      home.report(`/device/${id}`, { updateState: 'UpToDate', firmwareVersion: '2.0' });
    });
    return {};
  },
  GetLoggingConfig: loggingConfig,
  SetLoggingConfig: (home, _id, { expiresAfterMinutes }) => {
    logging.set(home, Date.now() + Number(expiresAfterMinutes) * 60_000);
    return {};
  },
  MarkAllMessagesAsRead: (home) => {
    for (const message of home.messages.values()) message.read = true;
    return {};
  },
  UploadLog: () => ({}),
  UploadSysInfo: () => ({}),
};

export function runAction(home: Home, action: ActionDto, byRule = false): unknown {
  // Own keys only, so a type such as "toString" is not found on the prototype. A missing action
  // fails here too, before its target is read.
  if (!Object.hasOwn(actions, action?.type) || !action.target) {
    throw new Refusal('shcInvalidOperation', `Unknown action ${action?.type}`);
  }
  const known = seen.get(home) ?? new Set();
  seen.set(home, known);
  // A repeated action gets an empty answer, not the first one's result. Without an id it runs each
  // time.
  if (action.id && known.has(action.id)) return {};
  const values = Object.fromEntries(
    Object.entries(action.params ?? {}).map(([name, { value }]) => [name, value]),
  );
  const answer = actions[action.type]!(home, idOfLink(action.target), values, action, byRule);
  // A refused one may be sent again.
  if (action.id) known.add(action.id);
  return answer;
}
