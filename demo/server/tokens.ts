/*
 * Issues and checks signed tokens, and hands out the short-lived codes that lead to them. A token
 * carries its own claims, so the server keeps only open codes, the ids of used refresh tokens and
 * the mark before which access tokens count as expired; a restart forgets these three. A code
 * yields an account and a refresh token an account with its session, which is what issuing the
 * next pair of tokens takes.
 */
import { createHmac, randomUUID, timingSafeEqual } from 'node:crypto';
import { Refusal } from './answers.ts';

/** Tokens outlive a restart of the server: nobody has to sign in again after a change of the code. */
const key = 'the demo home protects nothing';

interface Claims {
  sub: string;
  session: string;
  issued: number;
  exp: number;
  kind: 'access' | 'refresh';
  id: string;
  device?: string;
  tenant?: string;
  user_permissions?: string;
}

const encode = (value: unknown) => Buffer.from(JSON.stringify(value)).toString('base64url');
const sign = (text: string) => createHmac('sha256', key).update(text).digest();

function read(token: string): Claims {
  const [head, claims = '', signature = ''] = token.split('.');
  const given = Buffer.from(signature, 'base64url');
  const wanted = sign(`${head}.${claims}`);
  // timingSafeEqual throws for buffers of different lengths, so a cut or missing signature has to
  // be caught by the length first.
  if (given.length !== wanted.length || !timingSafeEqual(given, wanted)) {
    throw new Refusal('invalidTokenRequest', 'Unknown token');
  }
  return JSON.parse(Buffer.from(claims, 'base64url').toString());
}

export class Tokens {
  /** Seconds. */
  lifetime = 3600;
  refuseRefresh = false;
  #codes = new Map<string, { account: string; until: number }>();
  #usedRefreshTokens = new Set<string>();
  #expiredBefore = 0;

  expireNow(): void {
    // The extra millisecond covers tokens made just now: at 1000 the mark is 1001, and one issued
    // at 1000 is refused.
    this.#expiredBefore = Date.now() + 1;
  }

  /** One sign-in is one session; it lasts over all refreshes. */
  issue(account: string, claims: Partial<Claims>, session: string = randomUUID()) {
    // Never earlier than the mark, or a token made in the same millisecond as expireNow would be
    // refused from the start.
    const issued = Math.max(Date.now(), this.#expiredBefore);
    const make = (kind: Claims['kind'], seconds: number) => {
      // Seconds, while "issued" is in milliseconds; the checks multiply by 1000 to compare it with
      // the clock.
      const exp = issued / 1000 + seconds;
      // The order matters: given claims may replace "sub", but not the session, the times, the
      // kind or the id that follow them.
      const body = { sub: account, ...claims, session, issued, exp, kind, id: randomUUID() };
      const text = `${encode({ alg: 'HS256', typ: 'JWT' })}.${encode(body)}`;
      return `${text}.${sign(text).toString('base64url')}`;
    };
    return {
      access_token: make('access', this.lifetime),
      expires_in: this.lifetime,
      refresh_token: make('refresh', 90 * 86_400),
    };
  }

  check(token: string): { account: string; session: string } {
    const claims = read(token);
    if (claims.kind !== 'access') throw new Refusal('invalidTokenRequest', 'Not an access token');
    if (claims.exp * 1000 <= Date.now() || claims.issued < this.#expiredBefore) {
      throw new Refusal('tokenLifeTimeExpired', 'The access token has expired');
    }
    return { account: claims.sub, session: claims.session };
  }

  useRefreshToken(token: string): { account: string; session: string } {
    const claims = read(token);
    // The mark of expireNow is not looked at here: access tokens lapse, and the app can still
    // refresh.
    const refused = claims.kind !== 'refresh' || claims.exp * 1000 <= Date.now() || this.refuseRefresh;
    if (refused || this.#usedRefreshTokens.has(claims.id)) {
      throw new Refusal('invalidTokenRequest', 'The refresh token is not valid');
    }
    // Each refresh token works once; a second use finds its id here.
    this.#usedRefreshTokens.add(claims.id);
    return { account: claims.sub, session: claims.session };
  }

  makeCode(account: string): string {
    // Characters that need encoding keep the app honest.
    const code = `${randomUUID()}/=%`;
    this.#codes.set(code, { account, until: Date.now() + 300_000 });
    return code;
  }

  useCode(code = ''): string {
    const entry = this.#codes.get(code);
    // Removed before the check, so a code is spent even when it turns out to be too old.
    this.#codes.delete(code);
    if (!entry || entry.until < Date.now()) throw new Refusal('invalidTokenRequest', 'The code is not valid');
    return entry.account;
  }
}
