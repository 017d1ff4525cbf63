/*
 * Shows whether somebody is at home and where each member is, and lets the user set the presence,
 * pair the phone and choose when day and night begin. The views read the household afresh at each
 * draw and keep only passing matters, such as a running request, as their own state. Changes go to
 * the household, and its stores bring the redraw through useHousehold. Failures of pairing and of
 * setting the presence meet in one message on the page.
 */
import { useEffect, useState } from 'react';
import type { homeCapability } from '../../../src/household/homeCapability.ts';
import type { Exported, PluginRecord } from '../../../src/records/pluginRecord.ts';
import { components, core, shared } from '../parts/host.ts';
import { wording } from '../parts/wording.ts';

const localization = wording({
  Name: ['Who is home', 'Wer ist da'],
  Description: [
    'Shows who is at home, and lets you decide.',
    'Zeigt, wer zu Hause ist, und lässt Sie bestimmen.',
  ],
  Auto: ['The home finds out by itself', 'Das Zuhause findet es selbst heraus'],
  Somebody: ['Somebody is at home', 'Jemand ist zu Hause'],
  Nobody: ['Nobody is at home', 'Niemand ist zu Hause'],
  LastActivity: ['Last noticed', 'Zuletzt bemerkt'],
  People: ['People', 'Menschen'],
  Place1: ['At home', 'Zu Hause'],
  Place2: ['Nearby', 'In der Nähe'],
  Place3: ['In the area', 'In der Umgebung'],
  Place4: ['Away', 'Unterwegs'],
  enter: ['on the way home', 'auf dem Heimweg'],
  exit: ['leaving', 'geht gerade'],
  Hidden: ['Does not tell', 'Sagt es nicht'],
  Pair: ['Use this phone', 'Dieses Telefon verwenden'],
  Unpair: ['Stop using this phone', 'Dieses Telefon nicht mehr verwenden'],
  Times: ['Day and night', 'Tag und Nacht'],
  DayBegins: ['The day begins', 'Der Tag beginnt'],
  NightBegins: ['The night begins', 'Die Nacht beginnt'],
  LastDays: ['The last days', 'Die letzten Tage'],
  Came: ['Somebody came home', 'Jemand kam nach Hause'],
  Left: ['Everybody left', 'Alle gingen fort'],
  Surroundings: ['What counts as nearby', 'Was als Nähe zählt'],
  Metres: ['m around your home', 'm um Ihr Zuhause'],
  Failed: [
    'That did not work. Please try again.',
    'Das hat nicht geklappt. Bitte versuchen Sie es noch einmal.',
  ],
});

type Household = typeof homeCapability;
type Member = Household['members']['all'][number];
const household = (): Household => core.capabilities.home;
const say = (tag: string): string => core.localize(tag);
/**
 * The cast speaks to the type checker alone: an object or undefined is handed on as it is.
 */
const timeText = (time?: string | object) =>
  shared.sharedUtilities().getDeviceLastChangedStateFormattedDate(time as string);

const { BasicElements, Header, RadioButtonList, TimePicker, MapControl } = components;

/** Draws anew whenever home, members or their phones change, on whichever phone that happened. */
function useHousehold(): void {
  const [, setCount] = useState(0);
  useEffect(() => {
    const redraw = () => setCount((count) => count + 1);
    const { homeStore, memberStore, deviceStore } = core.stores;
    // Each store gives back its own way to end the subscription. All three are called at the
    // unmount, or a store would go on asking a view that is gone to draw.
    const endings = [homeStore, memberStore, deviceStore].map((store) => store.subscribe(redraw));
    return () => endings.forEach((end) => end());
  }, []);
}

/**
 * Tells three cases apart: undefined gives an empty text, which Person filters out; false means
 * that the member does not tell; true leads on to the place.
 */
function placeOf({ state }: Member): string {
  if (state.active === undefined) return '';
  if (!state.active) return say('Hidden');
  // The direction doubles as a text tag, so 'enter' and 'exit' must stay in the wording. Location
  // 2 with 'enter' gives "Nearby, on the way home"; at location 1 the direction is left out, and
  // the text is just "At home".
  const way = state.direction && state.location !== 1 && say(state.direction);
  return [say(`Place${state.location}`), way].filter(Boolean).join(', ');
}

/**
 * Buttons appear only for the member marked as `current`: one to pair if this phone isn't the
 * paired one and the device is pairable, the other to unpair if it is.
 */
function Person({ member, onFailure }: { member: Member; onFailure: () => void }) {
  const { device, current, name } = member;
  const [isBusy, setBusy] = useState(false);
  const change = (work: Promise<void>) => {
    setBusy(true);
    // `catch` comes before `finally`, so a failure is first reported to the page, and the button
    // is freed in either case.
    void work.catch(onFailure).finally(() => setBusy(false));
  };
  return (
    <BasicElements.ListItemMain title={name}>
      <p>{[placeOf(member), device.info.model].filter(Boolean).join(' · ')}</p>
      {current && !device.isCurrentPhoneThePairedDevice && device.pairable && (
        <button
          type="button"
          className="button_square positive secondary"
          disabled={isBusy}
          onClick={() => change(device.pair())}
        >
          {say('Pair')}
        </button>
      )}
      {current && device.isCurrentPhoneThePairedDevice && (
        <button
          type="button"
          className="button_square"
          disabled={isBusy}
          onClick={() => change(device.unpair())}
        >
          {say('Unpair')}
        </button>
      )}
    </BasicElements.ListItemMain>
  );
}

type Entry = Awaited<ReturnType<Household['fetchData']>>[number];

function LastDays() {
  const [entries, setEntries] = useState<Entry[]>([]);
  useEffect(() => {
    const now = Date.now();
    // Seven days back from now, in milliseconds: 7 × 86,400,000 = 604,800,000. Both ends come from
    // the same `now`, so the span is exact.
    const [start, end] = [now - 7 * 86_400_000, now].map((time) => new Date(time).toISOString());
    household()
      .fetchData(1, 6, start!, end!)
      .then(setEntries, () => {});
  }, []);
  // In these entries `somebody` is a text, and anything but 'Yes' counts as everybody having left.
  // The live state in WhoIsHome is tested as true, false or undefined instead, so the two checks
  // can't be swapped. A failed fetch leaves the list empty, without a message.
  return entries.map(({ time, atHome }) => (
    <BasicElements.ListItemMain key={time} title={say(atHome.somebody === 'Yes' ? 'Came' : 'Left')}>
      <p>{timeText(time)}</p>
    </BasicElements.ListItemMain>
  ));
}

function Surroundings() {
  // Belongs to this view alone and starts at 800 with each mount. A change of the radius on the
  // map moves the active circle and the number below it, rounded to whole metres: 812.6 becomes
  // 813.
  const [range, setRange] = useState(800);
  const { location } = household().setup.current;
  const center = location as { lat: number; lng: number } | undefined;
  return (
    <>
      <MapControl
        center={center}
        zoom={14}
        radii={[{ range: 200 }, { range, active: true }, { range: 2000 }]}
        onRadiusChanged={({ radius }) => setRange(Math.round(radius))}
      />
      <BasicElements.ListItemInfo>
        {range} {say('Metres')}
      </BasicElements.ListItemInfo>
    </>
  );
}

function WhoIsHome() {
  useHousehold();
  // Taken after useHousehold and anew at each draw, so that a redraw caused by a store shows
  // present values.
  const { state, members, config } = household();
  const [hasFailed, setFailed] = useState(false);
  const fail = () => setFailed(true);
  const { SectionHeaderLarge, ListItemMain, ListItemInfo } = BasicElements;
  const activity = state.lastActivity;
  // When undefined, the tag 'Name' is used and the heading reads "Who is home". In lower case that
  // is 'name', which none of the radio buttons carries, so none is selected unless `auto` is on.
  const { somebody } = state.atHome;
  // Right after a start of the app nobody knows yet.
  const presence = somebody === undefined ? 'Name' : somebody ? 'Somebody' : 'Nobody';
  // The radio values also make the text tags, by a capital first letter: 'auto' becomes 'Auto'. A
  // new value therefore needs wording under that name.
  return (
    <>
      <SectionHeaderLarge>{say(presence)}</SectionHeaderLarge>
      <RadioButtonList
        propertyName="presence"
        label={say(presence)}
        selected={state.auto ? 'auto' : presence.toLowerCase()}
        items={['auto', 'somebody', 'nobody'].map((value) => ({
          value,
          label: say(value[0]!.toUpperCase() + value.slice(1)),
        }))}
        onChange={({ value }) => {
          // Clears the message of an earlier failure, so that it stands there again only if
          // something fails anew.
          setFailed(false);
          // The choice isn't kept here: `selected` is worked out from the household, so the
          // selection follows once the stores report the change.
          state.setPresence(value).catch(fail);
        }}
      />
      {activity && (
        <ListItemInfo>
          {say('LastActivity')}: {activity.name} ({timeText(activity.time)})
        </ListItemInfo>
      )}
      {hasFailed && <p role="alert">{say('Failed')}</p>}

      <SectionHeaderLarge>{say('People')}</SectionHeaderLarge>
      {members.all.map((member) => (
        <Person key={member.id} member={member} onFailure={fail} />
      ))}

      <SectionHeaderLarge>{say('Times')}</SectionHeaderLarge>
      <ListItemMain title={say('DayBegins')}>
        <TimePicker
          key={config.dayResetTime}
          label={say('DayBegins')}
          dateTime={config.dayResetTime}
          onChange={({ value }) => {
            // Goes through `household()` and not through the `config` of this draw, so the value
            // is set on whatever the household is at that moment. The time is also the picker's
            // key: when it changes, React mounts a new picker that starts from the new time.
            household().config.dayResetTime = value;
          }}
        />
      </ListItemMain>
      <ListItemMain title={say('NightBegins')}>
        <TimePicker
          key={config.nightResetTime}
          label={say('NightBegins')}
          dateTime={config.nightResetTime}
          onChange={({ value }) => {
            household().config.nightResetTime = value;
          }}
        />
      </ListItemMain>

      <SectionHeaderLarge>{say('LastDays')}</SectionHeaderLarge>
      <LastDays />
      <SectionHeaderLarge>{say('Surroundings')}</SectionHeaderLarge>
      <Surroundings />
    </>
  );
}

const WhoIsHomePage = () => (
  <>
    <Header localisedTitle={say('Name')} />
    <BasicElements.MainContentFrame>
      <WhoIsHome />
    </BasicElements.MainContentFrame>
  </>
);

/**
 * The same view serves the route, inside a frame with a header, and the two places under Info,
 * where it stands without them.
 */
export const whoIsHomeService = (): Exported<PluginRecord> => ({
  localization,
  ProductType: 'DemoWhoIsHome.ORX',
  AppName: 'Name',
  Description: 'Description',
  Routes: [{ url: '/whoIsHome', component: WhoIsHomePage, menu: true }],
  PresentationAsset: 'service-GR_Icons_System_users.html',
  // Older units show the one, newer ones the other.
  Info: { CustomUiJsPage: WhoIsHome, ServiceDetailsCustomUiJsPage: WhoIsHome },
});
