/*
 * Asks the user for what a device needs before it can be added: the PIN of a lamp or the region of
 * a weather report. LampPinPage puts Step around PinField and keeps the digits in its own state
 * until Continue is pressed; RegionPage has no such button, as a tap on a place is the whole
 * answer. Both hand the answer to the app's device operations first and move on afterwards.
 */
import { type ReactNode, useState } from 'react';
import type { InclusionPageProps } from '../../../src/records/componentProps.ts';
import { components, core, shared } from './host.ts';
import type { Words } from './wording.ts';

const { BasicElements, InputField } = components;
const say = (tag: string): string => core.localize(tag);

interface StepFrameProps {
  text: string;
  isReady: boolean;
  onContinue: () => void;
  children: ReactNode;
}

export const Step = ({ text, isReady, onContinue, children }: StepFrameProps) => (
  <>
    <BasicElements.ListItemInfo>{say(text)}</BasicElements.ListItemInfo>
    {children}
    <button
      type="button"
      className="button_square positive"
      style={{ width: '100%', marginTop: 'var(--space-6)' }}
      disabled={!isReady}
      onClick={onContinue}
    >
      {say('Continue')}
    </button>
  </>
);

interface PinFieldProps {
  length: number;
  pin: string;
  onChange: (pin: string) => void;
}
/**
 * The PIN stays text so that a leading zero survives: 0123 as a number would be 123 and fail the
 * length check of LampPinPage. The pattern also matches an empty field, so the PIN can be cleared.
 */
export const PinField = ({ length, pin, onChange }: PinFieldProps) => (
  <InputField
    labelHtml={say('Pin')}
    inputValue={pin}
    inputType="tel"
    maximumLength={length}
    inputControlRegExp={/^\d*$/}
    onChange={({ value }) => onChange(value)}
  />
);

/** The lamp goes along with nobody who can't read what stands on it. */
export function LampPinPage({ navigateToNextPage }: InclusionPageProps) {
  const [pin, setPin] = useState('');
  const goOn = () => {
    shared.sharedDeviceOperations().setDeviceConfiguration({ volatile: { pin } });
    navigateToNextPage();
  };
  return (
    <Step text="LampPinText" isReady={pin.length === 4} onContinue={goOn}>
      <PinField length={4} pin={pin} onChange={setPin} />
    </Step>
  );
}

export const lampPinWords: Words = {
  Pin: ['PIN', 'PIN'],
  Continue: ['Continue', 'Weiter'],
  LampPinText: [
    'There are four digits on the socket of the lamp. In the demo home they are 1234.',
    'Auf dem Sockel der Lampe stehen vier Ziffern. Im Demo-Zuhause sind es 1234.',
  ],
  LampPending: ['The lamp checks the PIN …', 'Die Lampe prüft die PIN …'],
  LampReady: [
    '<p>The lamp blinks twice and is yours. Without the app it is switched by tapping its top.</p>',
    '<p>Die Lampe blinkt zweimal und gehört Ihnen. Ohne die App schalten Sie sie, indem Sie oben darauf tippen.</p>',
  ],
};

/**
 * The position in this list is the region that gets configured: Coast is 0, Lowland 1 and
 * Mountains 2. A new place belongs at the end, or the numbers change their meaning.
 */
const places = ['Coast', 'Lowland', 'Mountains'];

/** A weather report is nothing that could be found: the user says for which region it is. */
export function RegionPage() {
  const choose = (region: number) => {
    const { autoSelectDevice, setDeviceConfiguration } = shared.sharedDeviceOperations();
    // The region is set only once the device is selected; if that fails, the user stays on this
    // page and nothing is configured.
    if (!autoSelectDevice('WeatherStation')) return;
    setDeviceConfiguration({ config: { region } });
    core.links.goTo('/deviceInclusionLocation');
  };
  return (
    <>
      <BasicElements.ListItemInfo>{say('RegionText')}</BasicElements.ListItemInfo>
      {places.map((place, region) => (
        <BasicElements.ListItemAnchor key={place} title={say(place)} onClick={() => choose(region)} />
      ))}
    </>
  );
}

export const regionWords: Words = {
  RegionText: ['Where do you live?', 'Wo wohnen Sie?'],
  Coast: ['By the sea', 'An der Küste'],
  Lowland: ['In the lowlands', 'Im Flachland'],
  Mountains: ['In the mountains', 'In den Bergen'],
};
