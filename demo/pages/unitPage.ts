/*
 * Lists the units of the demo world that are not registered yet and lets people press their
 * buttons. A GET draws a section per unit, and where the unit has a host, a form that posts the
 * serial number back. The POST looks the unit up, presses its button and redirects to the GET with
 * the number in the query, so reloading the resulting page presses nothing again.
 */
import { generalStatic } from '../../src/config/generalStatic.ts';
import { pressButton, type Unit } from '../home/units.ts';
import type { World } from '../home/world.ts';
import { type Answer, redirect, type Request } from '../server/answers.ts';
import type { Handler } from '../server/routes.ts';
import { document, escape, form, languageOf, say, type Words } from './page.ts';

const words = {
  title: ['The central units', 'Die Zentralen'],
  text: [
    'Units of this demo home that nobody has registered yet, with what stands on their stickers.',
    'Zentralen dieses Demo-Zuhauses, die noch niemand registriert hat, mit dem, was auf ihren Aufklebern steht.',
  ],
  serialNumber: ['Serial number', 'Seriennummer'],
  press: ['Press the button', 'Taste drücken'],
  pressed: ['Pressed: the app learns the PIN now', 'Gedrückt: Die App erfährt jetzt die PIN'],
  offline: ['not in the network yet', 'noch nicht im Netzwerk'],
} satisfies Record<string, Words>;

const pictures: Record<string, string> = {
  [generalStatic.SHC_TYPE.QUOREL]: generalStatic.productImageShcQ,
  [generalStatic.SHC_TYPE.CLASSIC]: generalStatic.productImageShcC,
};

function showUnits(world: World, { headers, query }: Request): Answer {
  // A "lang" in the address wins over the language that the browser asks for.
  const language = languageOf(query.get('lang') ?? headers['accept-language']);
  const text = (name: keyof typeof words) => escape(say(language, words[name]));
  const draw = ({ serialNumber, pin, kind, host, isOnline }: Unit) => {
    // The label follows the address, not the state of the unit: after the redirect just the
    // section with that number reads as pressed.
    const isPressed = query.get('pressed') === serialNumber;
    const button = `<button>${text(isPressed ? 'pressed' : 'press')}</button>`;
    const numbers = `${text('serialNumber')} ${serialNumber}<br>PIN ${pin}`;
    return `<section><img src="/${pictures[kind]}" alt=""><p>${numbers}${isOnline ? '' : `<br>${text('offline')}`}</p>
${host ? form('/pages/unit', { serialNumber }, button) : ''}</section>`;
  };
  const units = [...world.units.values()].filter(({ serialNumber }) => !world.isRegistered(serialNumber));
  return document(language, say(language, words.title), `<p>${text('text')}</p>${units.map(draw).join('')}`);
}

/** Where people press the button of a unit that stands in no room. */
export const unitPage = (world: World): Record<string, Handler<Request>> => ({
  'GET pages/unit': (request) => showUnits(world, request),
  'POST pages/unit': ({ body }) => {
    // A missing body or an unknown number finds no unit: nothing is pressed, and the redirect
    // names no number.
    const unit = world.units.get(body?.serialNumber);
    if (unit) pressButton(unit);
    return redirect(`/pages/unit?pressed=${encodeURIComponent(unit?.serialNumber ?? '')}`);
  },
});
