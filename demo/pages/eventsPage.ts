/*
 * Offers a page of buttons that make things happen in the demo home, so that the app's reaction
 * can be watched. Each button is a small form that posts the name of a happening; the POST handler
 * looks the name up, runs it with the switches and the world, and redirects to the page with the
 * outcome in the query. The GET handler then shows that outcome inside the button. Effects that
 * should pass are undone by a timer from the world's schedule, the others last until something
 * else changes them.
 */
import { errorCodes } from '../../src/config/errorCodes.ts';
import { generalStatic } from '../../src/config/generalStatic.ts';
import type { World } from '../home/world.ts';
import { Refusal, redirect, type Request } from '../server/answers.ts';
import type { Handler } from '../server/routes.ts';
import type { Switches } from '../switches.ts';
import { document, escape, form, languageOf, say, type Words } from './page.ts';

/**
 * A run that throws a Refusal is reported as missing from this home; another error is passed on to
 * the server.
 */
interface Happening {
  words: Words;
  run(switches: Switches, world: World): void;
}

/**
 * In milliseconds: 30 seconds, and doubled below for a full minute.
 */
const aWhile = 30_000;
const { duplicateSensorCombinationError, maximumDeviceCountReachedErrorMessage, messageClasses } =
  generalStatic;

/**
 * Chapters and entries are drawn in the order given here. The key of an entry is its name in the
 * form, in the query and as the id of its button, so keep it to letters, digits and underscores;
 * the test looks for just these.
 */
const chapters: [title: Words, happenings: Record<string, Happening>][] = [
  [
    ['At home', 'Zu Hause'],
    {
      smoke: {
        words: ['The smoke detector raises an alarm', 'Der Rauchmelder schlägt Alarm'],
        // The detector is operated first: a Refusal there ends the run before a message is sent or
        // a timer set.
        run({ message, operate }, { schedule }) {
          operate('Smoke detector', { isSmokeAlarm: true });
          message({ type: 'SmokeDetected', device: 'Smoke detector', class: messageClasses.ALERT });
          schedule.after(aWhile, () => operate('Smoke detector', { isSmokeAlarm: false }));
        },
      },
      motion: {
        words: ['Somebody walks through the hall', 'Jemand geht durch den Flur'],
        // A changing number, since a fixed one would be a change only the first time. It is the
        // millisecond part of the clock, 0 to 999: a time ending in 345 gives 345.
        run: ({ operate }) => operate('Hall motion', { motionDetectedCount: Date.now() % 1000 }),
      },
      opened: {
        words: ['Somebody opens the terrace door', 'Jemand öffnet die Terrassentür'],
        run: ({ operate }) => operate('Terrace door', { isOpen: true }),
      },
      closed: {
        words: ['Somebody closes the terrace door', 'Jemand schließt die Terrassentür'],
        run: ({ operate }) => operate('Terrace door', { isOpen: false }),
      },
      pressed: {
        words: [
          'Somebody presses the first of the bedside buttons',
          'Jemand drückt die erste der Tasten am Bett',
        ],
        // Buttons count from 0.
        run: ({ press }) => press('Bedside buttons', 0),
      },
    },
  ],
  [
    ['The central unit', 'Die Zentrale'],
    {
      away: {
        words: ['It loses its connection', 'Sie verliert ihre Verbindung'],
        // Has no timer: the unit stays away until "back" is pressed. The network cable below works
        // the same way.
        run: ({ unit }) => unit({ connected: false }),
      },
      back: {
        words: ['It is connected again', 'Sie ist wieder verbunden'],
        run: ({ unit }) => unit({ connected: true }),
      },
      wifi: {
        words: ['Its network cable is pulled out', 'Ihr Netzwerkkabel wird herausgezogen'],
        run: ({ cable }) => cable(false),
      },
      cable: {
        words: ['Its network cable is plugged in', 'Ihr Netzwerkkabel wird eingesteckt'],
        run: ({ cable }) => cable(true),
      },
      device: {
        words: ['It has no room for the next device', 'Sie hat keinen Platz für das nächste Gerät'],
        run: ({ refuse }) =>
          refuse({ entityType: 'LogicalDevice', errorCode: maximumDeviceCountReachedErrorMessage }),
      },
      rule: {
        words: ['It refuses the next rule', 'Sie lehnt die nächste Regel ab'],
        run: ({ refuse }) =>
          refuse({ entityType: 'Interaction', errorCode: duplicateSensorCombinationError }),
      },
    },
  ],
  [
    ['Behind it all', 'Dahinter'],
    {
      terms: {
        words: ['There are new terms of use', 'Es gibt neue Nutzungsbedingungen'],
        // Goes through the accounts as they are now, so people who signed up while the server runs
        // are included.
        run({ terms }, { accounts }) {
          for (const name of accounts.keys()) terms(name);
        },
      },
      stream: {
        words: [
          'The connection breaks off for half a minute',
          'Die Verbindung reißt für eine halbe Minute ab',
        ],
        // The timer takes back only "refuse", which is what makes the break last 30 seconds
        // instead of ending with the next attempt to connect.
        run({ stream }, { schedule }) {
          stream({ drop: true, refuse: true });
          schedule.after(aWhile, () => stream({ refuse: false }));
        },
      },
      busy: {
        words: ['Too many people want something at once', 'Zu viele wollen gleichzeitig etwas'],
        run: ({ fail }) =>
          fail('POST', '/api/*', { errorcode: errorCodes.serviceBusy, status: 503, retryAfter: 10 }),
      },
      tooOld: {
        words: [
          'For a minute the app is too old: open it anew',
          'Die App ist eine Minute lang zu alt: Öffnen Sie sie neu',
        ],
        run({ plugins }, { schedule }) {
          // The list of plug-ins is only asked for when it has changed.
          plugins({ appTooOld: true, renew: ['Holiday'] });
          // 2 × 30,000 ms, the minute that the label promises.
          schedule.after(2 * aWhile, () => plugins({ appTooOld: false }));
        },
      },
      signIn: {
        words: ['All must sign in again', 'Alle müssen sich neu anmelden'],
        // Refreshing is refused for 30 seconds as well; with expiry alone, an app could fetch a
        // new token and nobody would have to sign in.
        run({ tokens }, { schedule }) {
          tokens({ expireNow: true, refuseRefresh: true });
          schedule.after(aWhile, () => tokens({ refuseRefresh: false }));
        },
      },
    },
  ],
];

/**
 * One flat table for the lookup by name. Names must therefore be unique across all chapters: of
 * two equal ones the later would win, although the page still draws both buttons.
 */
const happenings = Object.assign({}, ...chapters.map(([, each]) => each)) as Record<string, Happening>;

const words = {
  title: ['What can happen', 'Was passieren kann'],
  text: [
    'Keep the app open beside this page, and see what it makes of it.',
    'Lassen Sie die App daneben offen und sehen Sie, was sie daraus macht.',
  ],
  secrets: [
    'Every password is right except “wrong”. The PIN of the front door and of a new lamp is 1234.',
    'Jedes Passwort stimmt, nur „wrong“ nicht. Die PIN der Haustür und einer neuen Lampe ist 1234.',
  ],
  done: ['Done', 'Erledigt'],
  missing: ['Not in this home', 'Nicht in diesem Zuhause'],
} satisfies Record<string, Words>;

function showEvents({ headers, query }: Request) {
  // A "lang" in the query goes before the language of the browser.
  const language = languageOf(query.get('lang') ?? headers['accept-language']);
  const text = (given: Words) => escape(say(language, given));
  const draw = ([name, { words: label }]: [string, Happening]) => {
    // The query holds the name under the outcome, so "?missing=smoke" marks the smoke button
    // alone, and without either key no button gets a status.
    const outcome = (['done', 'missing'] as const).find((each) => query.get(each) === name);
    const done = outcome ? `<span role="status">${text(words[outcome])}</span>` : '';
    return form(
      '/pages/events',
      { name },
      `<button id="${name}" class="event">${text(label)}${done}</button>`,
    );
  };
  const content = chapters.map(
    ([title, entries]) => `<h2>${text(title)}</h2>${Object.entries(entries).map(draw).join('')}`,
  );
  const texts = [words.text, words.secrets].map((each) => `<p>${text(each)}</p>`);
  return document(language, say(language, words.title), [...texts, ...content].join(''));
}

/** Where people set off what the app can only wait for. */
export const eventsPage = (world: World, switches: Switches): Record<string, Handler<Request>> => ({
  'GET pages/events': showEvents,
  'POST pages/events': ({ body }) => {
    const name = String(body?.name);
    // hasOwn, because a plain lookup would also find inherited names such as "constructor". An
    // unknown or absent name just leads back to the page.
    if (!Object.hasOwn(happenings, name)) return redirect('/pages/events');
    let outcome = 'done';
    try {
      happenings[name]!.run(switches, world);
    } catch (error) {
      // What a run did before its Refusal is not rolled back.
      if (!(error instanceof Refusal)) throw error;
      outcome = 'missing';
    }
    // Redirecting means that reloading the page doesn't set off the happening again. For smoke in
    // a lived-in home the address ends in "?done=smoke#smoke", and the fragment scrolls to the
    // button with that id.
    return redirect(`/pages/events?${outcome}=${name}#${name}`);
  },
});
