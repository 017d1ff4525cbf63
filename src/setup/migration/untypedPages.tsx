import type { ReactNode } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { InputField } from '../../ui/fields/inputField.tsx';
import { InputForm } from '../../ui/fields/inputForm.tsx';
import { ListItemMain } from '../../ui/lists/listItems.tsx';
import { SectionHeaderLarge } from '../../ui/lists/sectionHeaders.tsx';
import { MainContentFrame, PageHeader } from '../../ui/pages/pageElements.tsx';
import { SvgButton } from '../../ui/svgButton.tsx';
import { SetupText } from '../setupText.tsx';

interface UntypedListProps {
  /** Of the tags: "Locations" or "Devices". */
  things: string;
  names: string[];
  goBack: () => void;
  /** Where each of them gets its type. */
  next: string;
  /** For who doesn't want to. */
  skip: string;
}

/** What came over from the old unit without a type. */
export function UntypedList({ things, names, goBack, next, skip }: UntypedListProps) {
  const button = (tag: string, path: string, className = '') => (
    <button
      type="button"
      className={`button_square positive ${className}`}
      onClick={() => NavigationHistoryCache.goTo(path)}
    >
      {coreLocalise(tag)}
    </button>
  );
  return (
    <>
      <PageHeader title={coreLocalise(`Migration${things}Title`)}>
        <SvgButton icon="back" alt="SvgAlt_ButtonBack" onClick={goBack} />
      </PageHeader>
      <MainContentFrame>
        <SectionHeaderLarge>{coreLocalise(`Migration${things}WithoutTypeTitle`)}</SectionHeaderLarge>
        <SetupText tag={`Migration${things}WithoutTypeBody`} />
        {names.map((name, index) => (
          <ListItemMain key={`${index} ${name}`} title={name} />
        ))}
        <div className="setup_buttons">
          {button('ContinueButtonCaption', next)}
          {button('NoThankYouButtonTag', skip, 'secondary')}
        </div>
      </MainContentFrame>
    </>
  );
}

interface TypeFormProps {
  title: string;
  nameLabel: string;
  name: string;
  onName: (name: string) => void;
  canSave: boolean;
  pending: boolean;
  onSave: () => void;
  children: ReactNode;
}

/** Name and type of one room or device. */
export function TypeForm(props: TypeFormProps) {
  return (
    <>
      <PageHeader title={coreLocalise(props.title)}>
        <SvgButton icon="back" alt="SvgAlt_ButtonBack" onClick={() => NavigationHistoryCache.goBack()} />
      </PageHeader>
      <InputForm
        saveText={coreLocalise('NextButtonCaption')}
        disabled={!props.canSave}
        pending={props.pending}
        pendingTag="SavingChangesPendingModal"
        onSave={props.onSave}
      >
        <MainContentFrame>
          <InputField
            ignoreLocalization
            labelHtml={coreLocalise(props.nameLabel)}
            inputValue={props.name}
            maximumLength={staticConfig.generalStatic.max64CharacterLimitation}
            onChange={({ value }) => props.onName(value)}
          />
          {props.children}
        </MainContentFrame>
      </InputForm>
    </>
  );
}
