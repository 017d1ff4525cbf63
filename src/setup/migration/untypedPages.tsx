/*
 * Holds what the migration pages for rooms and devices have in common: the list of untyped things,
 * the form for name and type, and the base page that goes from one thing to the next. The base
 * page asks its subclass for the next thing, prepares the tracker for it, and leaves for the end
 * address when there is none. The form writes the name into that tracker, the subclass's selector
 * writes the type, and the subclass's save reads both. After a successful save the round starts
 * again.
 */
import { Component, type ReactNode } from 'react';
import type { TextTag } from '../../config/laterTexts.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { SelectionComponentStore } from '../../ui/choices/selectionComponentStore.ts';
import { InputField } from '../../ui/fields/inputField.tsx';
import { InputForm } from '../../ui/fields/inputForm.tsx';
import { ListItemMain } from '../../ui/lists/listItems.tsx';
import { RowList } from '../../ui/lists/rowList.tsx';
import { SectionHeaderLarge } from '../../ui/lists/sectionHeaders.tsx';
import type { ChangeTracker } from '../../ui/pages/changeTracker.ts';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import { Header } from '../../ui/pages/header.tsx';
import { MainContentFrame } from '../../ui/pages/pageElements.tsx';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { SetupText } from '../setupText.tsx';

/**
 * The value of 'things' is put into three tags: 'Devices' gives 'MigrationDevicesTitle',
 * 'MigrationDevicesWithoutTypeTitle' and 'MigrationDevicesWithoutTypeBody'.
 */
interface UntypedListProps {
  /** Part of the tags. */
  things: 'Locations' | 'Devices';
  /**
   * May hold empty or equal names. The index in the row's key keeps two lamps apart, as "0 Lamp"
   * and "1 Lamp".
   */
  names: string[];
  goBack: () => void;
  /** Where each of them gets its type. */
  next: string;
  /** Where a user goes on who doesn't want to. */
  skip: string;
}

/** What came over from the old unit without a type. */
export function UntypedList({ things, names, goBack, next, skip }: UntypedListProps) {
  return (
    <div className="fullbleed_container">
      <div className="fullbleed_content">
        <Header localisedTitle={coreLocalise(`Migration${things}Title`)} onClick={goBack} />
        <MainContentFrame>
          <SectionHeaderLarge>{coreLocalise(`Migration${things}WithoutTypeTitle`)}</SectionHeaderLarge>
          <SetupText tag={`Migration${things}WithoutTypeBody`} />
          <RowList>
            {names.map((name, index) => (
              <ListItemMain key={`${index} ${name}`} title={name} />
            ))}
          </RowList>
        </MainContentFrame>
      </div>
      <div className="fullbleed_footer setup_buttons">
        <Button onClick={() => NavigationHistoryCache.goTo(next)}>
          {coreLocalise('ContinueButtonCaption')}
        </Button>
        <Button look="secondary" onClick={() => NavigationHistoryCache.goTo(skip)}>
          {coreLocalise('NoThankYouButtonTag')}
        </Button>
      </div>
    </div>
  );
}

interface TypeFormProps {
  title: TextTag;
  nameLabel: TextTag;
  /** The choice of a type is a page of its own, so the values live longer than the form. */
  tracker: ChangeTracker<any>;
  pending: boolean;
  hasFailed: boolean;
  onSave: () => void;
  children: ReactNode;
}

/** Name and type of one room or device. */
export class TypeForm extends Component<TypeFormProps> {
  /**
   * The tracker is no React state, so the form has to be rendered again by hand. Otherwise the
   * field would keep its former text and the button its former lock.
   */
  #onName = ({ value }: { value: string }) => {
    this.props.tracker.setChange('name', value);
    this.forceUpdate();
  };

  override render() {
    const { title, nameLabel, tracker, pending, hasFailed, onSave, children } = this.props;
    // Both are needed to save: a name of blanks alone or an empty type locks the button. Trimming
    // serves this test only; the tracker keeps the name as typed.
    const { name, type } = tracker.currentValue;
    return (
      <>
        <Header localisedTitle={coreLocalise(title)} />
        <InputForm
          saveText={coreLocalise('NextButtonCaption')}
          disabled={!name.trim() || !type}
          pending={pending}
          pendingTag="SavingChangesPendingModal"
          onSave={onSave}
        >
          <MainContentFrame>
            <InputField
              ignoreLocalization
              labelHtml={coreLocalise(nameLabel)}
              inputValue={name}
              maximumLength={staticConfig.generalStatic.max64CharacterLimitation}
              onChange={this.#onName}
            />
            {children}
            {hasFailed && <ErrorBanner text={coreLocalise('AccountErrorTag')} />}
          </MainContentFrame>
        </InputForm>
      </>
    );
  }
}

interface TypingState<T> {
  current?: T;
  pending: boolean;
  /** What was typed is still here. */
  hasFailed: boolean;
}

/** One thing after the other gets its type. */
export abstract class TypingPage<T extends { id: string }> extends PromiseTrackingPage<{}, TypingState<T>> {
  protected abstract readonly tracker: ChangeTracker<any>;
  /** The entry of the chosen type, which outlives a save. */
  protected abstract readonly choice: string;
  /** After the last one. */
  protected abstract readonly end: string;
  /**
   * Is asked on mounting and after each save. It must not return the thing just saved, or the walk
   * would stay on it.
   */
  protected abstract findNext(): T | undefined;
  protected abstract nameOf(thing: T): string;
  /**
   * Has to reject when something fails, since going on depends on it.
   */
  protected abstract save(thing: T): Promise<unknown>;

  override componentDidMount(): void {
    super.componentDidMount();
    // A save goes on while the page rests, and leads on itself.
    if (!this.state.pending) this.#show(this.findNext());
  }

  /**
   * Shows a thing, or leaves the page when none is left.
   */
  #show(current: T | undefined): void {
    if (!current) return this.goInto(this.end);
    // A successful claim marks the start of a new thing, and only then are the values reset.
    // Coming back from the choice of a type with the same id keeps the name and type entered so
    // far.
    if (this.tracker.claim(current.id)) {
      // Otherwise the next thing would open with the choice made for the one before.
      SelectionComponentStore.deleteComponent(this.choice);
      this.tracker.setStored({ name: this.nameOf(current) });
    }
    // Resets the flags along with the thing, so the next form starts unlocked and without the
    // error banner.
    this.setState({ current, pending: false, hasFailed: false });
  }

  protected saveCurrent = async () => {
    // Held from before the wait, so the save concerns the thing that was on show when the button
    // was pressed. The form is drawn only when there is one.
    const current = this.state.current!;
    const isSaved = await this.attempt(
      () => this.save(current),
      'The type of a room or device was not saved',
    );
    // After a failure the same thing stays, with its values still in the tracker for another try.
    if (isSaved) this.#show(this.findNext());
  };
}
