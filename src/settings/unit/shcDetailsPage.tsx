/*
 * Shows the central unit's name, time zone, clock and system facts, and lets the user edit the
 * first two. The edits live outside the component, in one module-level tracker and in the
 * selection store, so they do not depend on its React state. Data from the store "shc" becomes the
 * baseline of the tracker, typed and chosen values lie on top of it, and the buttons are enabled
 * by comparing the two. Saving sends the changes and then takes the same way out as leaving, which
 * empties both places before it goes back.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { saveConfig } from '../../data/domain/shcCommands.ts';
import { currentShcTime } from '../../data/domain/shcTimeHelpers.ts';
import { setTimeZone } from '../../data/domain/shcTimeZone.ts';
import { languageService } from '../../text/languageService.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ChildPanelSelector } from '../../ui/choices/childPanelSelector.tsx';
import { SelectionComponentStore } from '../../ui/choices/selectionComponentStore.ts';
import { LeaveButton } from '../../ui/dialogs/leaveButton.tsx';
import { InputField } from '../../ui/fields/inputField.tsx';
import { InputForm } from '../../ui/fields/inputForm.tsx';
import { FactRow } from '../../ui/lists/factRow.tsx';
import { SectionHeaderLarge } from '../../ui/lists/sectionHeaders.tsx';
import { ChangeTracker } from '../../ui/pages/changeTracker.ts';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import { MainContentFrame, PageHeader } from '../../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { getSystemInformation } from './shcInformation.ts';
import type { ShcSettings } from './shcSettings.ts';

interface State {
  settings?: ShcSettings;
  pending: boolean;
  hasFailed: boolean;
}

const { timeZones, generalStatic } = staticConfig;
const choice = 'timezone';

/** `timeZone` is the key of a group of places. */
const tracker = new ChangeTracker({ name: '', timeZone: '' });

/**
 * Missing means edited down to nothing or to blanks. A unit that came without a name does not
 * block the saving of a new time zone.
 */
const isNameMissing = (): boolean => tracker.isChanged('name') && tracker.getCurrent('name').trim() === '';
const canSave = (): boolean => tracker.hasChanges && !isNameMissing();

/**
 * The unit stores a single place, while the page offers groups of places. The first group that
 * contains the place wins; an unknown or undefined place gives '', so no group is selected.
 */
const groupOf = (timeZone: string): string =>
  Object.keys(timeZones).find((group) => timeZones[group]!.includes(timeZone)) ?? '';

/** What has been saved counts as saved, also when the next step fails. */
const save = (): Promise<void> =>
  tracker.send(async ({ name, timeZone }, stored) => {
    // The name has to be saved before the time zone is tried: a rejection here ends the function,
    // and the time zone stays unsent. An undefined name is left out of the object.
    await saveConfig(name === undefined ? {} : { name });
    stored('name');
    // The way back from group to place: the first place in the group's list stands for the whole
    // group. An empty or undefined key skips the request.
    if (timeZone) await setTimeZone(timeZones[timeZone]![0]!);
  });

/** The central unit's name and time zone, to be changed, and what else there is to know about it. */
export class ShcDetailsPage extends StoreConnectedPage<{}, State> {
  constructor(props: {}) {
    super(props);
    this.state = { pending: false, hasFailed: false };
    // A group picked in the selector is kept under this component name. It becomes a pending
    // change on construction, so the page shows it and it can be saved.
    const chosen = SelectionComponentStore.getChosen(choice);
    if (chosen) tracker.setChange('timeZone', chosen);
    // Each run renews the baseline that the edits are compared with. Absent settings count as an
    // empty name and no group, so the tracker gets strings in both fields.
    this.connect('shc', ({ settings }) => {
      tracker.setStored({ name: settings?.name ?? '', timeZone: groupOf(settings?.timeZone) });
      return { settings };
    });
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.#followClock();
  }

  #followClock(): void {
    // Lies between 1 and 60 000 ms. At 45 seconds past the minute the remainder is 45 000 and the
    // wait 15 000; exactly on the minute it is a full 60 000 and not 0, which would make the page
    // render in a tight loop.
    const untilNextMinute = 60_000 - (Date.now() % 60_000);
    this.defer(() => {
      this.forceUpdate();
      // The wait is computed anew after each tick, so that small timer delays do not add up and
      // the display stays close to the change of the minute.
      this.#followClock();
    }, untilNextMinute);
  }

  #onType = ({ value }: { value: string }) => {
    tracker.setChange('name', value);
    // The text went into the tracker, which is not React state, so the render has to be asked for.
    // Without it the field and the save button would lag behind the typing.
    this.forceUpdate();
  };

  #leave = () => {
    // Both places outlive the component. If one of them kept its content, the next visit would
    // start with an abandoned edit.
    tracker.resetAll();
    SelectionComponentStore.deleteComponent(choice);
    this.goBack();
  };

  #save = async () => {
    // Leaves only if the attempt succeeded. After a failure the page stays open with the unsaved
    // edits still in the tracker.
    if (await this.attempt(save, 'The settings of the central unit were not saved')) this.#leave();
  };

  #time() {
    const language = languageService.getCurrentLanguage();
    const { hour, date } = generalStatic.languageFormatForMessages[language]!;
    // Without settings there is no time either: both rows are then rendered without a value.
    const now = this.state.settings && currentShcTime().locale(language);
    return (
      <>
        <FactRow name={coreLocalise('ShcTimeTag')}>{now?.format(hour)}</FactRow>
        <FactRow name={coreLocalise('DateTag')}>{now?.format(date)}</FactRow>
      </>
    );
  }

  #timeZoneChoice() {
    // The selector expects items with children, so all groups hang below one outer item with the
    // id '1', which is preselected. The ids of the children are the keys of `timeZones`, the same
    // keys that the tracker holds.
    const children = Object.keys(timeZones).map((id) => ({ id, label: coreLocalise(id) }));
    return (
      <ChildPanelSelector
        componentName={choice}
        items={[{ id: '1', label: coreLocalise('TimeZonesTag'), children }]}
        selectedItem="1"
        selectedChildItem={tracker.getCurrent('timeZone')}
        sectionHeader={coreLocalise('TimeZoneTag')}
        backPageTitle={coreLocalise('TimeZoneTag')}
        isSortedList
        hideChildArrow
        hideChildItemIcon
        hideCollapsible
      />
    );
  }

  override render() {
    const { settings, pending, hasFailed } = this.state;
    // Hides the module's `save` on purpose of scope: both buttons need the method that also leaves
    // the page afterwards. `void` drops the promise, as the handlers do not wait for it.
    const save = () => void this.#save();
    return (
      <>
        <PageHeader title={coreLocalise('SettingsShcDetailsTag')}>
          <LeaveButton
            isUnsaved={tracker.hasChanges}
            canSave={canSave}
            pending={pending}
            onSave={save}
            onLeave={this.#leave}
          />
        </PageHeader>
        <InputForm
          saveText={coreLocalise('SaveButtonTag')}
          disabled={!canSave()}
          pending={pending}
          pendingTag="SavingChangesPendingModal"
          onSave={save}
        >
          <MainContentFrame>
            <InputField
              labelHtml={coreLocalise('ShcFriendlyNameTag')}
              inputValue={tracker.getCurrent('name')}
              ignoreLocalization
              hasError={isNameMissing()}
              errorMessage={coreLocalise('EmptyFieldError')}
              onChange={this.#onType}
            />
            <SectionHeaderLarge>{coreLocalise('HomeInfoTag')}</SectionHeaderLarge>
            {this.#time()}
            {this.#timeZoneChoice()}
            {hasFailed && <ErrorBanner text={coreLocalise('AccountErrorTag')} />}
          </MainContentFrame>
        </InputForm>
        <MainContentFrame>
          <SectionHeaderLarge>{coreLocalise('ShcInfoTag')}</SectionHeaderLarge>
          {getSystemInformation(settings).map(({ title, lines }) => (
            <FactRow key={title} name={title}>
              {lines.join('\n')}
            </FactRow>
          ))}
        </MainContentFrame>
      </>
    );
  }
}
