/*
 * Binds a slider and a row of buttons to real devices of the demo home, so that they can be tried
 * against live states. `HomeDevices` goes through three stages: a sign-in button, a waiting row
 * until the states are loaded, then one working and one broken device. A change is sent as a
 * request, and the controls read their value from the stored states. `enterHome` skips the button
 * when a token is already there.
 */
import { getCustomNameOf } from '../data/domain/deviceHelpers.ts';
import { getStatesForDevice, getCapabilityStateWithIdByName } from '../data/homeStores/capabilityState.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { Credentials } from '../data/transport/credentials.ts';
import type { Device } from '../records/records.ts';
import { authenticate, login } from '../signIn/authentication.ts';
import { Button } from '../ui/button.tsx';
import { RadioButtons } from '../ui/choices/radioButtons.tsx';
import { ListItemPendingAnimation } from '../ui/lists/listItems.tsx';
import { Slider, type SliderProps } from '../ui/sliders/slider.tsx';
import { useStore } from '../ui/useHome.tsx';
import type { Examples } from './example.tsx';

/**
 * Also decides which devices qualify and which control they get: the names are tried in this
 * order, so a device with both levels is shown with `dimLevel`.
 */
const looks: Record<string, Partial<SliderProps>> = {
  dimLevel: { sliderType: 'with_bg with_effect brightness', colorType: 'brightness' },
  shutterLevel: {},
};

/**
 * Undefined when the device has neither level, which lets it serve as the filter in `HomeDevices`
 * too.
 */
const levelOf = ({ id }: Device): string | undefined =>
  Object.keys(looks).find((name) => getCapabilityStateWithIdByName(id, name)?.capabilityId);

const items = [0, 50, 100].map((level) => ({
  label: `${level} %`,
  value: String(level),
  selectableValue: level,
}));

function LevelControls({ device }: { device: Device }) {
  // The `!` holds because `HomeDevices` passes on just those devices for which `levelOf` found a
  // name.
  const propertyName = levelOf(device)!;
  const bound = {
    dataObject: getStatesForDevice(device.id),
    propertyName,
    onChange: ({ name, value }: { name: string; value: unknown }) =>
      actions.capabilityStateChangeRequested(getCapabilityStateWithIdByName(device.id, name)!, value),
  };
  return (
    <div className="gallery_device" role="group" aria-label={getCustomNameOf(device)}>
      <Slider
        {...bound}
        {...looks[propertyName]}
        displayName={getCustomNameOf(device)}
        step={1}
        range={{ min: [0], max: [100] }}
        unit="%"
      />
      <RadioButtons {...bound} deviceId={device.id} items={items} headerHidden />
    </div>
  );
}

/** A device that works and one that is out of reach, of the home that serves this page. */
function HomeDevices() {
  const { loggedIn, statesLoaded } = useStore('application', (state) => state);
  const errors = useStore('error', ({ data }) => data);
  // The result is not used: `LevelControls` reads the states without following them, so this
  // subscription is what redraws it after a change.
  useStore('capabilityState', (state) => state);
  if (!loggedIn) {
    return (
      <Button look="secondary" onClick={() => void signIn()}>
        Sign in as Anna
      </Button>
    );
  }
  if (!statesLoaded) return <ListItemPendingAnimation />;
  const devices = entityCache.devices.getAll().filter(levelOf);
  // A device without an entry counts as working.
  const isBroken = ({ id }: Device) => errors[id] === true;
  // Takes the first of each kind; when there is none, `find` gives undefined and that place stays
  // empty.
  return [devices.find((device) => !isBroken(device)), devices.find(isBroken)].map(
    (device) => device && <LevelControls key={device.id} device={device} />,
  );
}

async function signIn(): Promise<void> {
  // Must finish before the start below; if it fails, the app is not initialized.
  await login({ credentials: { userName: 'anna.berg', password: 'any' } });
  systemActions.initialize(true);
}

/** Goes on with the sign-in of the app, when there is one. */
export function enterHome(): void {
  Credentials.ready(() => {
    const token = entityCache.credentials.get();
    // Without a token the sign-in button remains, and a session already running is not started
    // twice.
    if (!token || getStore('application').state.loggedIn) return;
    authenticate(token);
    systemActions.initialize(true);
  });
}

export const homeExamples: Examples = {
  'Bound to the demo home': () => <HomeDevices />,
};
