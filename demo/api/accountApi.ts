/*
 * Serves the account routes: the user's own data, the guests of a home, the bond between account
 * and unit, and the partner list with its consents. The table of handlers at the end maps method
 * and path to the functions above it, which refuse a request by throwing a Refusal. An owner and
 * the guests are tied together by carrying the same serialNumber on their accounts: register
 * starts the bond, invite copies the number to a guest, and leaveHome deletes it again. A home
 * that an owner leaves is kept on the account, so that a later register can restore from it.
 */
import { endpoints } from '../../src/config/endpoints.ts';
import { generalStatic } from '../../src/config/generalStatic.ts';
import type { Friend, Relationship } from '../../src/records/records.ts';
import { makePartners } from '../data/partners.ts';
import { type Account, isOwner } from '../home/accounts.ts';
import { idOf } from '../home/chance.ts';
import { memberOf } from '../home/members.ts';
import { restoreHome } from '../home/restoring.ts';
import { makeHome } from '../home/seeds.ts';
import { owning, refuseWithOpenTerms, type UserRequest, type World } from '../home/world.ts';
import { Refusal } from '../server/answers.ts';
import type { Handler } from '../server/routes.ts';

const paths = endpoints.accountManagementEndPoint;
const { PARTNER } = endpoints.serviceApiEndPoint;
/**
 * The owner takes one of the places: with a maximum of 6 users there could be 5 guests, and the
 * sixth invitation would be refused.
 */
const guestLimit = generalStatic.MAX_USER_COUNT - 1;

function relationshipsOf({ account, world }: UserRequest): Relationship[] {
  // An account without a home gets an empty list, not a refusal.
  if (!world.homeOf(account.accountName)) return [];
  const { accountName, serialNumber, permission } = account;
  const config = { permission, name: String(account.user.data?.firstName ?? accountName) };
  return [{ id: idOf(`relationship ${accountName}`), accountName, serialNumber, config }];
}

/** Binds a unit to the account: with serial number and PIN, or a virtual one without both. */
function register(request: UserRequest): void {
  const { world, account, body } = request;
  refuseWithOpenTerms(request);
  // This stops guests as well, since they carry the serial number of the owner's unit.
  if (account.serialNumber) throw new Refusal('registrationFailure', 'The account has a unit already');
  const { serialNumber, config } = (body ?? {}) as Relationship;
  if (config?.isVirtualShc) {
    // "V" and at most 19 characters of the id give a number of no more than 20 characters.
    const virtualNumber = `V${idOf(`virtual unit of ${account.accountName}`).slice(0, 19)}`;
    return world.register(account, makeHome('emptyVirtual', virtualNumber, world.schedule));
  }
  const unit = world.units.get(String(serialNumber));
  if (!unit) throw new Refusal('entityNotFound', 'No unit has this serial number');
  // A request without config has no code and ends here too, so config can be read unchecked
  // further down.
  if (unit.pin !== config?.code) throw new Refusal('missingArgument', 'The PIN is wrong');
  if (world.isRegistered(unit.serialNumber))
    throw new Refusal('registrationFailure', 'The unit is registered already');
  // The home is made only after the last refusal, so a refused request leaves world and account as
  // they were.
  const home = makeHome(unit.seed, unit.serialNumber, world.schedule);
  // Restoring comes before registering, so the home enters the world with its old content in
  // place.
  if (config.restoreConfig && account.storedHome) restoreHome(home, account.storedHome);
  world.register(account, home, unit.startTime);
  delete unit.pressedAt;
}

/** A guest loses the home; an owner frees the unit, and the guests go too. */
function leaveHome(world: World, account: Account): void {
  // Copied first, because the loop deletes the number from this very account while later accounts
  // must still be compared with it.
  const { serialNumber } = account;
  const home = world.homeOf(account.accountName);
  // For an owner this is false, so only a leaving guest is reported to the home at the end.
  const member = home && !isOwner(account) && memberOf(home, account.accountName);
  const leaving = isOwner(account) ? [...world.accounts.values()] : [account];
  // Kept for a later register with restoreConfig, and for the route that tells the earlier unit's
  // hardware type.
  if (isOwner(account)) account.storedHome = home;
  for (const each of leaving) {
    if (each.serialNumber === serialNumber) {
      delete each.serialNumber;
      delete each.permission;
    }
  }
  if (member) home.configure({ deleted: [`/member/${member.id}`] });
}

/**
 * Worked out anew from all accounts at each call, so there is no separate guest list to keep in
 * step.
 */
const guestsOf = ({ world, home }: UserRequest) =>
  [...world.accounts.values()].filter((other) => other.serialNumber === home.serialNumber && !isOwner(other));

/**
 * The name given by the owner wins over the first name that the guest has entered.
 */
function friendOf({ accountName, friendlyName, permission, user }: Account): Friend {
  return { accountName, config: { name: friendlyName ?? user.data?.firstName, permission } };
}

function invite(request: UserRequest): void {
  const { accountName, config } = (request.body ?? {}) as Friend;
  const { serialNumber } = request.account;
  const guest = request.world.accounts.get(accountName);
  if (!guest) throw new Refusal('entityNotFound', 'There is no such account');
  // Inviting the same guest twice ends here, because the first invitation has set the serial
  // number.
  if (guest.serialNumber) throw new Refusal('userAlreadyExist', 'The account belongs to a unit already');
  if (guestsOf(request).length >= guestLimit) {
    throw new Refusal('tooManyEntitiesOfThisType', 'There are too many guests');
  }
  Object.assign(guest, { serialNumber, permission: config?.permission, friendlyName: config?.name });
  // Only somebody whom the home already has as a member is announced; for others just the account
  // changes.
  const member = memberOf(request.home, accountName);
  if (member) request.home.configure({ homeMembers: [member] });
}

/**
 * Searches the guests of the asking home alone, so an owner or a guest of another home counts as
 * not found.
 */
function guestNamed(request: UserRequest, accountName: string): Account {
  const guest = guestsOf(request).find((each) => each.accountName === accountName);
  if (!guest) throw new Refusal('entityNotFound', `${accountName} is no guest here`);
  return guest;
}

/** Users, guests, the bond between account and unit, and consents. */
export const accountApi: Record<string, Handler<UserRequest>> = {
  [`GET ${paths.USER_PATH}`]: ({ account }) => account.user,
  [`PUT ${paths.USER_PATH}`]: ({ account, body }) => {
    const before = account.user.data;
    const data = { ...before, ...body?.data };
    // Only the mail confirms an address, and each address needs its own.
    const isSameAddress = data.emailAddress === before?.emailAddress;
    // Written last, so a flag in the body has no effect: a confirmed address stays confirmed while
    // it is unchanged, and a new one starts with false.
    account.user.data = { ...data, isEmailConfirmed: isSameAddress && before?.isEmailConfirmed };
  },
  [`DELETE ${paths.USER_PATH}`]: ({ world, account }) => {
    // Leaving must come first, while world.accounts still holds the account and leaveHome can find
    // it there.
    leaveHome(world, account);
    world.accounts.delete(account.accountName);
  },
  [`POST ${paths.USER_PATH}/${paths.RESEND_CONFIRMATION_EMAIL}`]: ({ world, account }) => {
    world.schedule.after(5000, () => {
      // Looks at the data when the time has come, not at the request, since a PUT in between
      // replaces the object.
      if (account.user.data) account.user.data.isEmailConfirmed = true;
    });
  },
  [`DELETE ${paths.USER_STORE_PATH}`]: ({ account }) => {
    delete account.user.data?.storeAccountName;
  },

  [`GET ${paths.FRIENDS_PATH}`]: (request) => guestsOf(request).map(friendOf),
  [`POST ${paths.FRIENDS_PATH}`]: owning(invite),
  [`PUT ${paths.FRIENDS_PATH}`]: owning((request) => {
    const { accountName, config } = (request.body ?? {}) as Friend;
    const { permission, name: friendlyName } = config ?? {};
    // Both fields are overwritten, so a request without a name clears the friendly name.
    Object.assign(guestNamed(request, accountName), { permission, friendlyName });
  }),
  [`DELETE ${paths.FRIENDS_PATH}/:account`]: owning((request) => {
    leaveHome(request.world, guestNamed(request, request.params.account));
  }),

  [`GET ${paths.RELATIONSHIP_PATH}`]: relationshipsOf,
  [`POST ${paths.RELATIONSHIP_PATH}`]: register,
  [`DELETE ${paths.RELATIONSHIP_PATH}`]: ({ world, account }) => leaveHome(world, account),
  [`GET ${paths.SHC_CONFIG_PATH}`]: ({ account }) => {
    if (!account.storedHome) {
      throw new Refusal('noStoredConfiguration', 'No configuration of an earlier unit is stored');
    }
    return { config: { hardwareType: account.storedHome.unit.controllerType } };
  },

  [`GET ${PARTNER}`]: ({ account, query, origin }) =>
    makePartners(query.get('lang') ?? '', origin, account.optIns),
  [`PUT ${PARTNER}/optins/:id`]: ({ account, params, body }) => {
    // Only the boolean true is a consent; a missing value or the text "true" is stored as false.
    account.optIns[Number(params.id)] = body?.accepted === true;
    return {};
  },
};
