import { staticConfig } from '../../config/staticConfig.ts';

export interface LoginToken {
  access: string;
  refresh: string;
  /** Seconds, as the token answer gave it. */
  expires: number;
}

interface Claims {
  sub: string;
  device?: string;
  tenant?: string;
  exp: number;
  user_permissions?: string;
}

/** Base64url text to a text of one character per byte. Characters outside the alphabet are skipped. */
export function b64utos(text: string): string {
  const [data] = text.replaceAll('-', '+').replaceAll('_', '/').split('=', 1);
  const digits = data!.replace(/[^A-Za-z0-9+/]/g, '');
  // A single digit left over holds no whole byte, and `atob` refuses it.
  return atob(digits.length % 4 === 1 ? digits.slice(0, -1) : digits);
}

function claimsOf(accessToken: string): Claims {
  try {
    const bytes = Uint8Array.from(b64utos(accessToken.split('.')[1]!), (byte) => byte.charCodeAt(0));
    return { ...JSON.parse(new TextDecoder().decode(bytes)) };
  } catch {
    // The parser's own message quotes the token.
    throw new Error('The access token cannot be read');
  }
}

/** What the access token says about its user. Making one fails when the token can't be read. */
export class TokenClaims {
  readonly #token: LoginToken;
  readonly #claims: Claims;

  constructor(token: LoginToken) {
    this.#token = token;
    this.#claims = claimsOf(token.access);
  }

  /** The permission bits in hexadecimal. */
  get permissions(): string | undefined {
    return this.#claims.user_permissions;
  }
  get isOwner(): boolean {
    return this.permissions === staticConfig.generalStatic.fullOwner;
  }
  get canUpdate(): boolean {
    return (Number.parseInt(this.permissions?.at(-1) ?? '', 16) & 3) === 3;
  }
  get accountName(): string {
    return this.#claims.sub;
  }
  get serialNumber(): string | undefined {
    return this.#claims.device;
  }
  get assignedClient(): string | undefined {
    return this.#claims.tenant;
  }
  get expiration(): Date {
    return new Date(this.#claims.exp * 1000);
  }
  get isExpired(): boolean {
    return this.expiration.getTime() < Date.now();
  }
  /** In milliseconds, whatever the phone's clock says. */
  get lifetime(): number {
    return this.#token.expires * 1000;
  }
  get accessKey(): string {
    return this.#token.access;
  }
  get refreshKey(): string {
    return this.#token.refresh;
  }
}
