/*
 * Lets the user set how many seconds the lamps take to go out, and stores the number in the config
 * of each capability of each Lumora device. The component holds the entry as text and reports
 * after every change whether it may be saved. On saving, saveLumoraDriver is handed the component
 * and reads its state. Reading and writing both walk through records.
 */
import { Component } from 'react';
import type { Device } from '../../../src/records/records.ts';
import { components, core, shared } from '../parts/host.ts';
import type { Words } from '../parts/wording.ts';

const { InputField } = components;

/**
 * Used for the check and in the error text, so the two agree.
 */
const longest = 10;

/** Every lamp of the family keeps it for itself. */
function* records() {
  // Looks into the device store anew on each call, so saving covers the devices known at that
  // moment and not those known when the page opened.
  const { getDeviceCapabilityArray } = shared.sharedCapabilities();
  const devices: Device[] = Object.values(core.stores.deviceStore.state.devices);
  for (const { id, product } of devices) {
    if (product === 'Glow.Lumora') yield* getDeviceCapabilityArray(id);
  }
}

interface SettingsProps {
  onChangeCallback: (change?: { enableButton: boolean }) => void;
}

/** How long the lamps take to go out. The driver's page asks this component what was entered. */
export class LumoraDriverSettings extends Component<SettingsProps, { seconds: string }> {
  /**
   * The first record speaks for all of them. Without a device or a stored number the field starts
   * at 1; a stored 0 stays 0.
   */
  override state = { seconds: String([...records()][0]?.config.fadeSeconds ?? 1) };

  get isValid(): boolean {
    const seconds = Number(this.state.seconds);
    // The empty text needs its own test, because Number('') is 0 and would pass. The limit itself
    // is allowed: '10' is valid, '11' is not.
    return this.state.seconds !== '' && seconds <= longest;
  }

  /**
   * The callback runs once the new state is in place; called right after setState, isValid could
   * still judge the old text.
   */
  #change = ({ value }: { value: string }) =>
    this.setState({ seconds: value }, () => this.props.onChangeCallback({ enableButton: this.isValid }));

  override render() {
    return (
      <InputField
        labelHtml={core.localize('FadeLabel')}
        inputValue={this.state.seconds}
        inputControlRegExp={/^\d*$/}
        smallTextOnRight={core.localize('FadeUnit')}
        doNotPropagateChange
        hasError={!this.isValid}
        errorMessage={core.localize('FadeError')}
        onChange={this.#change}
      />
    );
  }
}

/**
 * Writes one capability after the other. If a request fails the promise rejects, with the earlier
 * ones already stored and the later ones untouched.
 */
export async function saveLumoraDriver({ state }: LumoraDriverSettings): Promise<void> {
  const { putCapability } = shared.sharedNetworkServices();
  for (const { capabilityId: id, device, type, config } of records()) {
    // Keeps the other settings of each capability and replaces fadeSeconds, as a number.
    await putCapability({ id, device, type, config: { ...config, fadeSeconds: Number(state.seconds) } });
  }
}

export const lumoraDriverWords: Words = {
  FadeLabel: ['The lamps go out within', 'Die Lampen gehen aus in'],
  FadeUnit: ['s', 's'],
  FadeError: [`At most ${longest} seconds`, `Höchstens ${longest} Sekunden`],
};
