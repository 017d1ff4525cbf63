import type { Header as AppHeader } from '../../../src/ui/pages/header.tsx';
import type { SvgIcon as AppIcon } from '../../../src/ui/svgIcon.tsx';
import { useEffect, useState } from 'react';
import { AppStore, core } from '../parts/host.ts';
import { wording } from '../parts/wording.ts';

const localization = wording({
  Name: ['Vacation countdown', 'Urlaubs-Countdown'],
  Description: ['Counts the days until you leave.', 'Zählt die Tage bis zur Abreise.'],
  HolidayTitle: ['Days until you leave', 'Tage bis zur Abreise'],
  LeaveLater: ['A day later', 'Einen Tag später'],
  ReminderTitle: ['Vacation is near', 'Der Urlaub naht'],
  ReminderBody: [
    '{AppName} reminds you: you leave in {Days} days.',
    '{AppName} erinnert Sie: In {Days} Tagen reisen Sie ab.',
  ],
});

/** A store of the plug-in's own, built on the app's. */
class HolidayStore extends AppStore<{ days: number }> {
  constructor() {
    super(() => ({ days: 14 }));
  }

  change(by: number): void {
    this.setState({ days: Math.max(0, this.state.days + by) });
  }
}
const holiday = new HolidayStore();

const { SvgIcon, Header } = core.components as { SvgIcon: typeof AppIcon; Header: typeof AppHeader };

/** The app's own icon, with the days beside it. */
class CountdownIcon extends SvgIcon {
  override shouldComponentUpdate(): boolean {
    return true;
  }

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

function HolidayPage() {
  const [, show] = useState(holiday.state.days);
  useEffect(() => holiday.subscribe(({ days = 0 }) => show(days)), []);
  return (
    <>
      <Header localisedTitle={core.localize('HolidayTitle')} />
      <div style={page}>
        <CountdownIcon iconName="GR_Icons_System_calendar" />
        <button type="button" className="button_square positive" onClick={() => holiday.change(1)}>
          {core.localize('LeaveLater')}
        </button>
      </div>
    </>
  );
}

export const holidayService = {
  localization,
  ProductType: 'DemoHoliday.ORX',
  AppName: 'Name',
  Description: 'Description',
  Routes: [{ url: '/holiday', component: HolidayPage, menu: true }],
  Info: { CustomUiJsPage: HolidayPage },
  Messages: { DepartureNear: { Title: 'ReminderTitle', Body: 'ReminderBody' } },
};
