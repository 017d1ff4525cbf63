/*
 * Draws the account pages and answers their forms. Sign-in and sign-up have a GET that draws and a
 * POST that acts, and a failed POST draws the same page again with a message. Password and terms
 * have only POST: the first one, from the app, draws the page, and the person's answer is a second
 * POST to the same address. What the app sent along travels in hidden inputs from page to page, so
 * no state is kept here between requests. Accounts and tokens live in the shared World, and a
 * completed page leaves through goBack, which checks the return address.
 */
import { endpoints } from '../../src/config/endpoints.ts';
import { generalStatic } from '../../src/config/generalStatic.ts';
import { paths } from '../../src/config/paths.ts';
import { checkPassword } from '../api/authorisation.ts';
import { makeAccount, people } from '../home/accounts.ts';
import type { World } from '../home/world.ts';
import { type Answer, Refusal, redirect, type Request } from '../server/answers.ts';
import type { Handler } from '../server/routes.ts';
import { document, escape, form, type Language, languageOf, say, type Words } from './page.ts';

/**
 * The order within a pair matters, since say picks by position: English at 0, German at 1.
 * "satisfies" checks the pairs yet keeps the exact keys, so a mistyped words.something fails to
 * compile.
 */
const words = {
  signIn: ['Welcome home', 'Willkommen zu Hause'],
  choose: ['Who is signing in?', 'Wer meldet sich an?'],
  other: ['Use another account', 'Anderes Konto verwenden'],
  name: ['User name', 'Benutzername'],
  password: ['Password', 'Passwort'],
  go: ['Sign in', 'Anmelden'],
  wrong: ['User name or password is wrong.', 'Benutzername oder Passwort ist falsch.'],
  signUp: ['Create your account', 'Konto anlegen'],
  firstName: ['First name', 'Vorname'],
  lastName: ['Last name', 'Nachname'],
  create: ['Create account', 'Konto anlegen'],
  taken: ['This user name is taken.', 'Dieser Benutzername ist vergeben.'],
  newPassword: ['Change your password', 'Passwort ändern'],
  change: ['Change password', 'Passwort ändern'],
  cancel: ['Cancel', 'Abbrechen'],
  terms: ['New terms of use', 'Neue Nutzungsbedingungen'],
  termsText: [
    'This is a demo home. Nothing you do here leaves this computer, and everything is forgotten when the server stops.',
    'Dies ist ein Demo-Zuhause. Nichts davon verlässt diesen Computer, und mit dem Server endet auch alles, was Sie hier ändern.',
  ],
  accept: ['Accept', 'Zustimmen'],
  expired: ['Please sign in again', 'Bitte melden Sie sich erneut an'],
} satisfies Record<string, Words>;

/**
 * The label is escaped, but name and more go into the tag as they are, so more has to be finished
 * attribute text. As "required" is always set, the browser won't submit the form while the field
 * is empty, unless the button carries formnovalidate.
 */
const field = (language: Language, label: Words, name: string, more = '') =>
  `<label>${escape(say(language, label))}<input name="${name}" required ${more}></label>`;
/**
 * The use is an autocomplete value: "current-password" lets a password manager fill in what it has
 * stored, "new-password" lets it suggest a fresh one.
 */
const passwordField = (language: Language, use: string) =>
  field(language, words.password, 'password', `type="password" autocomplete="${use}"`);
/**
 * A browser sends the name and value of the pressed button only. That is how tokenPage tells yes
 * from no; a button without a name adds nothing to the body.
 */
const button = (language: Language, label: Words, more = '') =>
  `<button ${more}>${escape(say(language, label))}</button>`;
/**
 * Returns finished HTML, which the page functions insert without escaping it again.
 */
const fault = (language: Language, text: Words) =>
  `<p class="fault" role="alert">${escape(say(language, text))}</p>`;

/** Only the app's own address: a page that sends codes anywhere would be a trap. */
function returnAddress(origin: string, given: unknown): URL {
  // A relative address is resolved against the origin of the request. One that can't be parsed
  // gives null, which then fails the comparison of origins below.
  const address = URL.parse(String(given ?? ''), origin);
  // Only the path of the configured address counts, so the demo may run on another host or port
  // than the one configured. For a request to port 3000, the right path on port 3000 passes with
  // its query, and the same path on port 4000 is refused.
  const wanted = new URL(paths.redirectURL).pathname;
  if (address?.origin !== origin || address.pathname !== wanted) {
    throw new Refusal('invalidParameter', 'The return address is not the app');
  }
  return address;
}

/**
 * Parameters already in the return address stay, except that a value of the same name is replaced.
 * Throws the Refusal of returnAddress when the address doesn't fit.
 */
function goBack(request: Request, given: unknown, values: Record<string, string> = {}): Answer {
  const address = returnAddress(request.origin, given);
  for (const [name, value] of Object.entries(values)) address.searchParams.set(name, value);
  return redirect(address.href);
}

function signInPage(request: Request, values: Record<string, unknown>, problem = ''): Answer {
  const language = languageOf(String(values.lang ?? ''));
  // Called only for its Refusal: with a wrong return address no sign-in page is drawn at all,
  // rather than failing after the password has been typed.
  returnAddress(request.origin, values.redirect_uri);
  const accounts = Object.entries(people).map(
    ([account, { first, last, about }]) =>
      `<button name="account" value="${account}"><span class="initials" aria-hidden="true">${first[0]}${last[0]}</span>
<span>${first} ${last}</span><span class="about">${escape(say(language, about))}</span></button>`,
  );
  // Two forms with the same hidden values. In the first, each account is a submit button, so one
  // press sends the account and no password. The second asks for both and sits in a closed
  // "details", which a problem opens so that the person can try again at once.
  const content = `<p>${say(language, words.choose)}</p>${problem}
${form(request.path, values, `<div class="accounts">${accounts.join('')}</div>`)}
<details ${problem && 'open'}><summary>${say(language, words.other)}</summary>
${form(
  request.path,
  values,
  field(language, words.name, 'account', 'autocomplete="username" autocapitalize="none"') +
    passwordField(language, 'current-password') +
    button(language, words.go),
)}</details>`;
  return document(language, say(language, words.signIn), content);
}

function signIn(world: World, request: Request): Answer {
  // The account buttons send no password, and then "demo" is used; a field sent empty stays empty.
  // Taking account and password out of values keeps them out of the hidden inputs when the page is
  // drawn again.
  const { account, password = 'demo', ...values } = request.body ?? {};
  let name: string;
  try {
    name = checkPassword(world, account, password);
  } catch {
    return signInPage(request, values, fault(languageOf(values.lang), words.wrong));
  }
  // The code is made for the name that checkPassword returns, not for the text that was typed. The
  // state goes back unchanged, so that the app can match the answer to its own request.
  const code = world.tokens.makeCode(name);
  return goBack(request, values.redirect_uri, { code, state: values.state ?? '' });
}

function signUpPage(request: Request, values: Record<string, unknown>, problem = ''): Answer {
  const language = languageOf(String(values.lang ?? ''));
  // The hyphen in the pattern is escaped because browsers compile it with the "v" flag, where a
  // bare one at that place is a syntax error and the whole pattern would be ignored. The doubled
  // backslashes become single ones in the HTML.
  const fields =
    field(language, words.firstName, 'firstName', 'autocomplete="given-name"') +
    field(language, words.lastName, 'lastName', 'autocomplete="family-name"') +
    field(
      language,
      words.name,
      'account',
      'autocomplete="username" autocapitalize="none" pattern="[\\w.@\\-]+"',
    ) +
    passwordField(language, 'new-password');
  const content = problem + form(request.path, values, fields + button(language, words.create));
  return document(language, say(language, words.signUp), content);
}

function signUp(world: World, request: Request): Answer {
  const { account = '', password: _unused, firstName, lastName, ...values } = request.body ?? {};
  // Trimmed and in lower case before the lookup and as the key, so " Anna " and "anna" are the
  // same account. A name of nothing but spaces ends up empty and gets the same message as a taken
  // one.
  const name = String(account).trim().toLowerCase();
  if (!name || world.accounts.has(name)) {
    return signUpPage(request, values, fault(languageOf(values.lang), words.taken));
  }
  world.accounts.set(name, makeAccount(name, { firstName, lastName }));
  return goBack(request, values.redirectUrl);
}

/** Pages that the app opens with a form, carrying its token. The person's answer comes to the same address. */
function tokenPage(
  world: World,
  [title, confirm]: [Words, Words],
  content: (language: Language) => string,
  confirmed: (account: string) => void,
): Handler<Request> {
  // Without an answer the page is drawn; with "yes" or "no" it is left. Any other answer draws it
  // again.
  return (request) => {
    const { answer, token, redirectUrl, ...values } = request.body ?? {};
    const language = languageOf(values.language);
    // Comes before the token check, so that cancelling still leads back to the app when the token
    // has expired in the meantime.
    if (answer === 'no') {
      return goBack(request, redirectUrl, { error_description: generalStatic.passwordChangeAborted });
    }
    let account: string;
    try {
      // Checked on both POSTs, as the token may run out while the page is open.
      ({ account } = world.tokens.check(String(token)));
    } catch {
      return document(language, say(language, words.expired), '', 401);
    }
    if (answer === 'yes') {
      confirmed(account);
      return goBack(request, redirectUrl);
    }
    // The cancel button needs formnovalidate: the required password field would otherwise keep the
    // browser from sending "no".
    const buttons =
      button(language, confirm, 'name="answer" value="yes"') +
      button(language, words.cancel, 'class="plain" name="answer" value="no" formnovalidate');
    // Token and return address must go into the form again, or the second POST would arrive
    // without them. The answer is left out, so that it comes from the pressed button alone.
    const fields = { ...values, token, redirectUrl };
    return document(language, say(language, title), form(request.path, fields, content(language) + buttons));
  };
}

/** Sign-in, sign-up, password and terms: pages that end at the app's return address. */
export function accountPages(world: World): Record<string, Handler<Request>> {
  const account = endpoints.accountManagementEndPoint.ACCOUNT_URL;
  const authorise = {
    get: (request: Request) => signInPage(request, Object.fromEntries(request.query)),
    post: (request: Request) => signIn(world, request),
  };
  const register = {
    get: (request: Request) => signUpPage(request, Object.fromEntries(request.query)),
    post: (request: Request) => signUp(world, request),
  };
  // Does nothing when the account no longer exists.
  const acceptTerms = (name: string) => {
    const data = world.accounts.get(name)?.user.data;
    if (data) data.latestTaCAccepted = true;
  };
  const termsText = (language: Language) => `<p>${escape(say(language, words.termsText))}</p>`;
  // Keys are a method, a space and a path without a leading slash. The constants are joined
  // without a separator, so any slash between the parts has to be in ACCOUNT_URL and tacUrl
  // themselves.
  return {
    'GET auth/AUTH/authorize': authorise.get,
    'POST auth/AUTH/authorize': authorise.post,
    'GET auth/authorize': authorise.get,
    'POST auth/authorize': authorise.post,
    [`GET ${account}signup`]: register.get,
    [`POST ${account}signup`]: register.post,
    'GET signup': register.get,
    'POST signup': register.post,
    [`POST ${account}user/password`]: tokenPage(
      world,
      [words.newPassword, words.change],
      (language) => passwordField(language, 'new-password'),
      () => {},
    ),
    [`POST auth${paths.tacUrl}`]: tokenPage(world, [words.terms, words.accept], termsText, acceptTerms),
  };
}
