/*
 * Lets the user write the messages that rules send and choose who gets them. TextFields is the
 * common form: it passes each edit on and tells the app whether all fields are filled in
 * correctly. noticeEditor adds a second page for the people; its draft goes there through the
 * interaction that the rule editor works on, and the way back through the module variable
 * valuePage. RecipientsPage writes each change into that same interaction at once, with no step
 * for saving.
 */
import { useEffect, useState } from 'react';
import type { ValueEditorProps } from '../../../src/records/componentProps.ts';
import type { Member } from '../../../src/records/records.ts';
import { components, core } from './host.ts';
import type { Values } from './ruleParts.ts';
import { Row, valuesOf } from './valueEditors.tsx';
import type { ValueText } from './valueTexts.ts';

const { CheckBox, Header, InputField } = components;

interface TextField {
  name: string;
  /** A tag. */
  label: string;
  pattern?: RegExp;
}

/** Fields that all have to be filled in. */
function TextFields({ fields, ...props }: ValueEditorProps & { fields: TextField[] }) {
  const values = valuesOf(props);
  // A missing value is tested as empty text. The default pattern wants at least one character that
  // isn't white space, so blanks alone don't count as filled in.
  const isRight = ({ name, pattern = /\S/ }: TextField) => pattern.test(values[name] ?? '');
  const isComplete = fields.every(isRight);
  // Runs after each render, as no dependencies are given, so the app also hears about a form that
  // nobody has touched yet.
  useEffect(() => props.pageIsValidEvent(isComplete));
  return (
    <Row>
      {fields.map(({ name, label }) => (
        <InputField
          key={name}
          labelHtml={core.localize(label)}
          inputValue={values[name] ?? ''}
          ignoreLocalization
          doNotPropagateChange
          onChange={({ value }) => props.onStateChangeEvent({ name, value })}
        />
      ))}
    </Row>
  );
}

const text = { name: 'text', label: 'MessageText' };

/**
 * A plus is optional, then at least three digits, spaces, slashes or hyphens must follow: 110
 * passes, 12 doesn't.
 */
export const textMessageEditor = (props: ValueEditorProps) => (
  <TextFields
    {...props}
    fields={[{ name: 'phoneNumber', label: 'PhoneNumber', pattern: /^\+?[\d /-]{3,}$/ }, text]}
  />
);

export const mailEditor = (props: ValueEditorProps) => (
  <TextFields {...props} fields={[{ name: 'address', label: 'MailAddress', pattern: /^\S+@\S+$/ }, text]} />
);

/** The trigger, condition or action that the rule editor works on, for pages outside of it. */
const interactionInWork = () => core.stores.genericStore.currentInteraction;

const members = (): Member[] => core.stores.memberStore.state.members;

/** Whoever has left the home can still be chosen: they go by their account. */
const nameOf = (account: string) =>
  members().find(({ config }) => config.accountName === account)?.config.name ?? account;

/**
 * An empty list joins to empty text, which is falsy, so choosing nobody reads as everybody.
 */
const namesOf = (accounts: string[]) => accounts.map(nameOf).join(', ') || core.localize('Everybody');

type Parameters = Record<string, { value: any }>;

/** What is said, and to whom: by the names of the action's parameters. */
export const messageText =
  (text: string, recipient: string): ValueText =>
  (_values, _id, [stored]) => {
    if (!stored) return '';
    const params: Parameters = stored.value.params;
    const to = params[recipient]?.value;
    // A list holds accounts and is turned into names; anything else is shown as it is. The text
    // "Hi" with an empty list gives "Hi (everybody)" in English.
    return `${params[text]?.value ?? ''} (${Array.isArray(to) ? namesOf(to) : to})`;
  };

/** A template names a single person. */
const recipientsOf = ({ recipientAccountNames = [] }: Values): string[] => [recipientAccountNames].flat();

/**
 * Set when noticeEditor opens the recipients, and kept outside both components because they are
 * separate pages. While it is unset, RecipientsPage just goes one page back.
 */
let valuePage: string | undefined;

/** The text, and a page of its own for the people who get it. */
export const noticeEditor = (props: ValueEditorProps) => {
  const values = valuesOf(props);
  const openRecipients = () => {
    valuePage = props.additionalJSPageRedirectLink;
    // The value page is made anew afterwards: what was typed must be there then.
    interactionInWork().behaviour.addDataValue(props.deviceId, values);
    core.links.goTo(`/jsScenarioPluginPage/${core.metadata.id}/recipients`);
  };
  return (
    <>
      <TextFields {...props} fields={[{ name: 'notificationBody', label: 'MessageText' }]} />
      <Row>
        <p>{`${core.localize('Recipients')}: ${namesOf(recipientsOf(values))}`}</p>
        <button type="button" className="button_square positive secondary" onClick={openRecipients}>
          {core.localize('ChooseRecipients')}
        </button>
      </Row>
    </>
  );
};

export const RecipientsPage = () => {
  const interaction = interactionInWork();
  const deviceId = interaction?.devices[0]?.id;
  const [before] = useState(() => recipientsOf(interaction?.behaviour?.getDataValue(deviceId) ?? {}));
  const [chosen, setChosen] = useState(before);
  // Those chosen when the page was opened are included, so an account that no member has any more
  // stays in the list even after it is unticked. The set drops duplicates.
  const accounts = new Set([...members().map(({ config }) => config.accountName ?? ''), ...before]);
  const goBack = () => (valuePage ? core.links.goBackTo(valuePage) : core.links.goBack());
  const change = (account: string, isChosen: boolean) => {
    // Taking the account out first keeps it from being listed twice when it is added again.
    const others = chosen.filter((each) => each !== account);
    const next = isChosen ? [...others, account] : others;
    setChosen(next);
    interaction?.behaviour?.addDataValue(deviceId, { recipientAccountNames: next });
  };
  return (
    <>
      <Header localisedTitle={core.localize('ChooseRecipients')} onClick={goBack} />
      <div className="main_content">
        {[...accounts].map((account) => (
          <CheckBox
            key={account}
            id={account}
            label={nameOf(account)}
            checked={chosen.includes(account)}
            onChange={({ checked }) => change(account, checked)}
          />
        ))}
      </div>
    </>
  );
};

export const messageWords = {
  MessageText: ['Text', 'Text'],
  PhoneNumber: ['Phone number', 'Telefonnummer'],
  MailAddress: ['E-mail address', 'E-Mail-Adresse'],
  Recipients: ['For', 'Für'],
  ChooseRecipients: ['Choose people', 'Personen wählen'],
  Everybody: ['everybody', 'alle'],
} as const;
