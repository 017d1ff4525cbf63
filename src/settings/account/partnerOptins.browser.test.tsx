/*
 * Checks in a real browser which consents and texts the list shows, what a tick reports, and how
 * links get into a text. The tests share the partners built at the top, so the list must not
 * change them.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { clearDrawing, draw } from '../../gallery/draw.tsx';
import { PartnerOptinList } from './partnerOptinList.tsx';
import { getReplacedText, type Partner } from './partnerOptins.ts';

afterEach(clearDrawing);

const text = (words: string, links = [] as object[]) => [{ text: words, links }] as Partner['legalInfo'];
const optin = (id: number, type = 'News', label = `Optin ${id}`) => ({ id, type, descriptions: text(label) });
/**
 * A plain replacement string would expand `$&`, and the quote would end the attribute if it were
 * not escaped.
 */
const link = { placeholder: '{p}', url: 'https://a.example/?q="$&"', label: 'Mia & Co' };

const own: Partner = {
  name: 'Tavolu',
  optins: [{ ...optin(1), descriptions: text('Read {p}', [link]) }, optin(2)],
  objectionInfo: text('Object here'),
  optoutInfo: text('Own way out'),
};
const other = (...optins: Partner['optins'] & {}): Partner => ({
  name: 'Power',
  optins,
  objectionInfo: text('Other objection'),
  optoutInfo: text('Way out'),
});
/**
 * The words in page order: check boxes first, then the texts.
 */
const shown = () => [...document.querySelectorAll('.list_item')].map(({ textContent }) => textContent);

// With two partners, opt-in 5 is left out because its type is not 'PartnerDataAccess'.
test.each<[string, Partner[], string[]]>([
  [
    'with another that wants data',
    [own, other(optin(5), optin(6, 'PartnerDataAccess'))],
    ['Read Mia & Co', 'Optin 2', 'Optin 6', 'Object here', 'Way out'],
  ],
  ['with another that wants none', [own, other(optin(5))], ['Read Mia & Co', 'Optin 2', 'Object here']],
  ['alone', [{ ...own, optins: [optin(1)] }], ['Optin 1', 'Object here']],
  ['missing', [other(optin(5))], []],
])('the maker %s', (_, partners, expected) => {
  draw(<PartnerOptinList partners={partners} />);
  expect(shown()).toEqual(expected);
});

test('a tick gives new records; a tap on a link in its label is none', async () => {
  const onChange = vi.fn();
  // Stops the browser from following the click, and proves that the click got as far as the
  // document.
  const follow = vi.fn((event: Event) => event.preventDefault());
  document.addEventListener('click', follow, { once: true });
  const partners = [own, other(optin(2, 'PartnerDataAccess'))];
  draw(<PartnerOptinList partners={partners} onChange={onChange} />);
  await page.getByText('Mia & Co').click();
  expect(follow).toHaveBeenCalledOnce();
  expect(onChange).not.toHaveBeenCalled();

  // Both partners have an opt-in 2, hence `first()`. One tick must accept both.
  await page.getByLabelText('Optin 2').first().click();
  const [changed] = onChange.mock.lastCall as [Partner[]];
  expect(changed.map(({ optins }) => optins!.at(-1)!.accepted)).toEqual([true, true]);
  // The shared record has to stay as it was: the change belongs in a copy.
  expect(own.optins![1]).not.toHaveProperty('accepted');
});

test('links are filled in literally, and cannot leave their place', () => {
  const filled = document.createElement('p');
  filled.innerHTML = getReplacedText({ text: '{p} {p}', links: [link] });
  // One link fills one placeholder, so the second `{p}` remains.
  expect(filled.textContent).toBe('Mia & Co {p}');
  expect(filled.querySelector('span')!.dataset.link).toBe(link.url);
});
