/*
 * Sets both halves of a lamp at once to one of three fixed moods. LumoraMoods draws a button for
 * each entry of moods, and a press hands its two levels to light, which sends one action per half.
 * The keys of moods are also the keys of the button texts, so a new mood needs a word in the
 * plug-in.
 */
import { act, components, core, shared } from '../parts/host.ts';

/** Light above and below, in percent. */
const moods = { Reading: [20, 100], Evening: [60, 0], Dark: [0, 0] };

/**
 * Levels go by position, the upper half first: 'Reading' sends 20 to 'BrightnessTop' and 100 to
 * 'BrightnessBottom'.
 */
function light(deviceId: string, levels: number[]): void {
  for (const [index, side] of ['Top', 'Bottom'].entries()) {
    const { getCapabilityByDeviceIdAndCapabilityType } = shared.sharedCapabilities();
    const half = getCapabilityByDeviceIdAndCapabilityType(deviceId, `Brightness${side}`);
    // A half that is not found is skipped and the other still set. The two requests go out without
    // waiting for each other or for an answer.
    if (half) void act('SetState', half.capabilityId, 'Glow.Lumora', { brightness: levels[index] });
  }
}

/** In the place of picture, name and room: this lamp is known by its moods. */
export function LumoraSummary({ deviceId }: { deviceId: string }) {
  const { SvgIcon } = components;
  // May be undefined when the store does not hold the device; the heading then stays empty instead
  // of failing.
  const device = core.stores.deviceStore.state.devices[deviceId];
  return (
    <div className="content_with_sides">
      <div className="content_side">
        <SvgIcon iconName="GR_Icons_Device_lamp" />
      </div>
      <div>
        <h3 role="presentation">{device?.config.name}</h3>
        <p>{core.localize('Moods')}</p>
      </div>
    </div>
  );
}

/**
 * The buttons appear in the order in which moods lists them.
 */
export function LumoraMoods({ deviceId }: { deviceId: string }) {
  const { Header } = components;
  return (
    <>
      <Header localisedTitle={core.localize('Moods')} />
      <div className="main_content">
        {Object.entries(moods).map(([mood, levels]) => (
          <p key={mood} style={{ marginTop: 'var(--space-2)' }}>
            <button
              type="button"
              className="button_square positive secondary"
              onClick={() => light(deviceId, levels)}
            >
              {core.localize(mood)}
            </button>
          </p>
        ))}
      </div>
    </>
  );
}
