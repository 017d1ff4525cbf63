/*
 * Counts the days until a departure, held in one store that lives as long as the module. The
 * button adds a day through the store, the store tells its subscribers, and the hook useDays turns
 * that into a new draw of the countdown and of the catalogue row. Both views therefore show the
 * same number. The exported function makes the record that hands these views, the route and the
 * reminder texts to the app.
 */
import { type ReactNode, useEffect, useState } from 'react';
import type { Exported, PluginRecord } from '../../../src/records/pluginRecord.ts';
import { AppStore, components, core } from '../parts/host.ts';
import { wording } from '../parts/wording.ts';

const localization = wording({
  Name: ['Vacation countdown', 'Urlaubs-Countdown'],
  Description: ['Counts the days until you leave.', 'Zählt die Tage bis zur Abreise.'],
  HolidayTitle: ['Days until you leave', 'Tage bis zur Abreise'],
  LeaveLater: ['A day later', 'Einen Tag später'],
  ReminderTitle: ['Vacation is near', 'Der Urlaub naht'],
  ReminderBody: [
    '{AppName} reminds you. Days until you leave: {Days}',
    '{AppName} erinnert Sie. Tage bis zur Abreise: {Days}',
  ],
});

/** A store of the plug-in's own, built on the app's. */
class HolidayStore extends AppStore<{ days: number }> {
  constructor() {
    super(() => ({ days: 14 }));
  }

  /**
   * Stops at zero: with 2 days left, a step of -5 gives 0 and not -3. There is no upper limit.
   */
  change(by: number): void {
    this.setState({ days: Math.max(0, this.state.days + by) });
  }
}
const holiday = new HolidayStore();

const { SvgIcon, Header, BasicElements } = components;

/** The app's own icon, with the days beside it. */
class CountdownIcon extends SvgIcon {
  /**
   * The days come from the store and not from the props. `iconName` stays the same from draw to
   * draw, so a check of the props alone would see no change and leave the old number standing.
   */
  override shouldComponentUpdate(): boolean {
    return true;
  }

  /**
   * Reads the store without subscribing to it, so a parent has to draw this anew when the days
   * change.
   */
  override render() {
    return (
      <span
        style={{
          display: 'flex',
          alignItems: 'center',
          gap: 'var(--space-3)',
          fontSize: 'var(--text-display)',
        }}
      >
        {super.render()} {holiday.state.days}
      </span>
    );
  }
}

const page = {
  display: 'grid',
  justifyItems: 'center',
  gap: 'var(--space-8)',
  padding: 'var(--space-12) var(--space-4)',
};

/**
 * Starts with the store's present value, then follows each change. The effect hands back what
 * `subscribe` returns, so that React ends the subscription at the unmount.
 */
function useDays(): number {
  const [days, show] = useState(holiday.state.days);
  useEffect(() => holiday.subscribe(({ days: changed = 0 }) => show(changed)), []);
  return days;
}

const LeaveLater = () => (
  <button type="button" className="button_square positive" onClick={() => holiday.change(1)}>
    {core.localize('LeaveLater')}
  </button>
);

function Countdown() {
  // Called for the redraw alone: the number itself is read by CountdownIcon.
  useDays();
  return (
    <div style={page}>
      <CountdownIcon iconName="GR_Icons_System_calendar" />
      <LeaveLater />
    </div>
  );
}

const HolidayPage = () => (
  <>
    <Header localisedTitle={core.localize('HolidayTitle')} />
    <Countdown />
  </>
);

/** What the catalogue of services says in place of a plain row. */
function DaysLeft({ sideIcon, active }: { sideIcon: ReactNode; active: boolean }) {
  const days = useDays();
  return (
    <>
      <BasicElements.ListItemLinkContent
        title={core.localize('HolidayTitle')}
        description={active ? String(days) : undefined}
        side={sideIcon}
        linked={false}
        noArrow
      />
      {active && (
        <div style={{ marginTop: 'var(--space-4)' }}>
          <LeaveLater />
        </div>
      )}
    </>
  );
}

export const holidayService = (): Exported<PluginRecord> => ({
  localization,
  ProductType: 'DemoHoliday.ORX',
  AppName: 'Name',
  Description: 'Description',
  Routes: [{ url: '/holiday', component: HolidayPage, menu: true }],
  PresentationAsset: 'service-GR_Icons_System_calendar.html',
  Info: {
    CustomUiJsPage: Countdown,
    ServiceDetailsCustomUiJsPage: DaysLeft,
    SpecificationOfServicesUrl: '{helpUrl}services/vacation',
    ReleaseNotesUrl: '{helpUrl}services/vacation/news',
  },
  Messages: { DepartureNear: { Title: 'ReminderTitle', Body: 'ReminderBody' } },
});
