/*
 * Hands out tokens. The route checks the client first, then picks a grant by its name, and each
 * grant finds out the account name in its own way before tokensFor issues the tokens for it.
 */
import { endpoints } from '../../src/config/endpoints.ts';
import { permissionBits } from '../home/accounts.ts';
import type { World } from '../home/world.ts';
import { Refusal, type Request } from '../server/answers.ts';
import type { Handler } from '../server/routes.ts';
import { encodedClient, tenant } from './settings.ts';

function tokensFor(world: World, name: string, session?: string) {
  const account = world.accounts.get(name);
  // A code or refresh token can outlive its account, which may have been deleted since.
  if (!account) throw new Refusal('invalidTokenRequest', 'The account is gone');
  return world.tokens.issue(
    name,
    { tenant, device: account.serialNumber, user_permissions: permissionBits(account) },
    session,
  );
}

export function checkPassword(world: World, name?: string, password?: string): string {
  // " Demo " finds the account "demo", so the keys of world.accounts have to be lower case.
  const account = world.accounts.get(name?.trim().toLowerCase() ?? '');
  // The password "wrong" brings about the refusal for an account that exists.
  if (!account || !password || password === 'wrong') {
    throw new Refusal('invalidTokenRequest', 'User name or password is wrong');
  }
  return account.accountName;
}

/** Each grant gives the tokens of an account. */
const grants: Record<string, (world: World, body: Record<string, string>) => unknown> = {
  authorization_code: (world, { Code }) => tokensFor(world, world.tokens.useCode(Code)),
  password: (world, { UserName, Password }) => tokensFor(world, checkPassword(world, UserName, Password)),
  refresh_token: (world, { Refresh_Token }) => {
    const { account, session } = world.tokens.useRefreshToken(String(Refresh_Token));
    return tokensFor(world, account, session);
  },
};

export const tokenRoutes = (world: World): Record<string, Handler<Request>> => ({
  [`POST ${endpoints.serviceApiEndPoint.GET_TOKEN_URL}`]: ({ headers, body }) => {
    if (headers.authorization !== `Basic ${encodedClient}`) {
      throw new Refusal('invalidTokenRequest', 'Unknown client');
    }
    // Looks at own keys only, so an inherited name such as "toString" is no grant, and neither is
    // a missing one.
    if (!Object.hasOwn(grants, body?.Grant_Type)) throw new Refusal('invalidTokenRequest', 'Unknown grant');
    return grants[body.Grant_Type]!(world, body);
  },
});
