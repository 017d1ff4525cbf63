/*
 * Lets the user pick a time span and tells the central unit to log in detail for that long. The
 * pick is an index into the configured list of tags; on saving, the tag at that index is turned
 * into minutes and sent. The index is kept in a tracker outside the component, and this page
 * resets it only after a successful save.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { setLoggingConfig } from '../../data/domain/shcCommands.ts';
import { log } from '../../log/log.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { PendingOverlay } from '../../ui/dialogs/pendingOverlay.tsx';
import { ListItemInfo } from '../../ui/lists/listItems.tsx';
import { SectionHeaderSmall } from '../../ui/lists/sectionHeaders.tsx';
import { ChangeTracker } from '../../ui/pages/changeTracker.ts';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import { Header } from '../../ui/pages/header.tsx';
import { MultiplePanelsPage } from '../../ui/pages/multiplePanelsPage.tsx';
import { FullbleedContainer, MainContentFrame } from '../../ui/pages/pageElements.tsx';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';

interface State {
  pending: boolean;
  hasFailed: boolean;
}

const { timeList } = staticConfig.generalStatic;

/** `time`: which of the spans on offer. */
const tracker = new ChangeTracker({ time: 0 });

const MINUTES = { hour: 60, day: 1440, week: 10_080 };

/** The tag of a span names it: "Logging3DaysTag". */
export function getMinutesOfTag(tag: string): number {
  // Drops everything before the first digit, and parseInt stops at the next letter:
  // "Logging3DaysTag" becomes "3DaysTag", then 3, and 3 * 1440 gives 4320 minutes. A tag without a
  // digit would give NaN.
  const count = Number.parseInt(tag.replace(/^\D+/, ''), 10);
  if (tag.includes('Hour')) return count * MINUTES.hour;
  // Whatever names neither hours nor days counts as weeks, so a tag with another unit needs a case
  // of its own here.
  return count * (tag.includes('Day') ? MINUTES.day : MINUTES.week);
}

/** For how long the central unit is to log in detail. */
export class AdvanceLoggingPage extends PromiseTrackingPage<{}, State> {
  override state: State = { pending: false, hasFailed: false };

  #choose = (id: string) => {
    tracker.setChange('time', Number(id));
    // Without this the list would go on marking the former span, as the tracker is no React state.
    this.forceUpdate();
  };

  #save = async () => {
    // Saving does not ask for a change first: an untouched page has index 0 and sends the first
    // span.
    const minutes = getMinutesOfTag(timeList[tracker.getCurrent('time')]!);
    // On failure the pick is not reset and the page stays open for another try.
    if (!(await this.attempt(() => setLoggingConfig(minutes), 'setLoggingConfig error'))) return;
    log.info('Logging configurations are saved successfully');
    tracker.resetAll();
    this.goBack();
  };

  override render() {
    const { pending, hasFailed } = this.state;
    const children = timeList.map((tag, index) => ({ id: String(index), label: coreLocalise(tag) }));
    return (
      <FullbleedContainer buttonText={coreLocalise('SubmitButton')} onButtonClick={() => void this.#save()}>
        <Header
          localisedTitle={coreLocalise('AdvanceLoggingPageHeader')}
          onClick={() => this.goBackTo('/advanceTroubleShooting')}
        />
        <MainContentFrame>
          <ListItemInfo>{coreLocalise('AdvanceLoggingTimeIntro')}</ListItemInfo>
          <SectionHeaderSmall>{coreLocalise('AdvanceLoggingTimeHeader')}</SectionHeaderSmall>
          <MultiplePanelsPage
            items={[{ id: '1', label: coreLocalise('SelectTimeText'), children }]}
            selectedItem="1"
            selectedChildItem={String(tracker.getCurrent('time'))}
            hideCollapsible
            isSortedList
            hideChildItemIcon
            editScrollTop
            hideChildArrow
            onItemSelected={(_parent, id) => this.#choose(id)}
          />
          {hasFailed && <ErrorBanner text={coreLocalise('SaveDeviceErrorTitleTag')} />}
        </MainContentFrame>
        <PendingOverlay showOverlay={pending} pendingText="SavingChangesPendingModal" />
      </FullbleedContainer>
    );
  }
}
