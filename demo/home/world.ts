import { languageOf } from '../pages/page.ts';
import { PluginShelf } from '../plugins/bundles.ts';
import { Refusal, type Request } from '../server/answers.ts';
import type { Session } from '../server/eventStream.ts';
import type { Handler } from '../server/routes.ts';
import type { Schedule } from '../server/schedule.ts';
import { Tokens } from '../server/tokens.ts';
import { type Account, isOwner, makeAccounts, mayConfigure } from './accounts.ts';
import { digitsOf } from './chance.ts';
import type { Home } from './home.ts';
import { makeHome } from './seeds.ts';
import { speakGerman } from './speakGerman.ts';
import { makeUnits, type Unit } from './units.ts';

/** Everything that a request may touch: accounts, their homes, the tokens they hold. */
export class World {
  readonly schedule: Schedule;
  readonly tokens = new Tokens();
  readonly plugins = new PluginShelf();
  /** Sends a frame to the sessions that the test picks. */
  readonly #send: (isFor: (session: Session) => boolean, frame: unknown) => void;
  accounts = new Map<string, Account>();
  /** By serial number. */
  homes = new Map<string, Home>();
  units = new Map<string, Unit>();
  #hasVisitor = false;
  /** The app asks for name and password itself, without the sign-in page. */
  signsInLocally = false;
  uploadedLogs: unknown[] = [];
  /** E-mails with energy data that were asked for. */
  mails: { accountName: string; kind: string; part: string }[] = [];

  constructor(schedule: Schedule, send: World['send']) {
    this.schedule = schedule;
    this.#send = send;
  }

  send(isFor: (session: Session) => boolean, frame: unknown): void {
    this.#send(isFor, frame);
  }

  fill(seed: string): void {
    const serialNumber = digitsOf('unit of the Berg family', 20);
    const home = makeHome(seed, serialNumber, this.schedule);
    this.accounts = makeAccounts(serialNumber);
    this.homes.clear();
    this.#hasVisitor = false;
    this.uploadedLogs = [];
    this.mails = [];
    this.units = makeUnits(serialNumber);
    this.addHome(home);
  }

  addHome(home: Home): void {
    this.homes.set(home.serialNumber, home);
    home.events.listen((frame, accounts) => {
      const isFor = ({ account }: Session) =>
        this.homeOf(account) === home && (accounts?.includes(account.toLowerCase()) ?? true);
      this.send(isFor, frame);
    });
  }

  /** The first phone that comes in decides which language the families speak. */
  welcome(culture = ''): void {
    if (this.#hasVisitor) return;
    this.#hasVisitor = true;
    if (languageOf(culture) === 'de') for (const home of this.homes.values()) speakGerman(home);
  }

  drift(): void {
    for (const home of this.homes.values()) home.drift();
  }

  /** Gives the account a unit. Most connect after a moment, and tell that once. */
  register(account: Account, home: Home, startTime = 1500): void {
    this.addHome(home);
    Object.assign(account, { serialNumber: home.serialNumber, permission: 'All' });
    if (startTime === 0) return;
    home.connected = false;
    this.schedule.after(startTime, () => home.setConnected(true));
  }

  isRegistered(serialNumber: string): boolean {
    return [...this.accounts.values()].some((account) => account.serialNumber === serialNumber);
  }

  /** The home that tests and switches mean: the first one that has somebody in it. */
  get mainHome(): Home {
    const homes = [...this.homes.values()];
    return homes.find(({ serialNumber }) => this.isRegistered(serialNumber)) ?? homes[0]!;
  }

  homeOf(accountName: string): Home | undefined {
    return this.homes.get(this.accounts.get(accountName)?.serialNumber ?? '');
  }
}

/** A request with a valid token. */
export interface UserRequest extends Request {
  world: World;
  account: Account;
  session: string;
  /** Refuses accounts without a unit. */
  readonly home: Home;
}

export function withUser(world: World, request: Request): UserRequest {
  const token = /^Bearer (.+)$/.exec(request.headers.authorization ?? '')?.[1];
  if (!token) throw new Refusal('invalidTokenRequest', 'A token is missing');
  const { account: name, session } = world.tokens.check(token);
  const account = world.accounts.get(name);
  if (!account) throw new Refusal('invalidTokenRequest', 'The account is gone');
  world.welcome(request.headers['accept-language']);
  return {
    ...request,
    world,
    account,
    session,
    get home() {
      const home = world.homeOf(name);
      if (!home) throw new Refusal('userHasNoShc', 'The account has no central unit');
      return home;
    },
  };
}

type UserHandler = Handler<UserRequest>;

/** Open terms stop whoever wants to change something; reading goes on. */
export function refuseWithOpenTerms({ account }: UserRequest): void {
  if (account.user.data?.latestTaCAccepted === false) {
    throw new Refusal('termsAndConditions', 'There are new terms to accept');
  }
}

/** Needs the unit itself. */
export const online =
  (handler: UserHandler): UserHandler =>
  (request) => {
    if (!request.home.connected) throw new Refusal('controllerOffline', 'The unit is not connected');
    return handler(request);
  };

export const acting = (handler: UserHandler): UserHandler =>
  online((request) => {
    refuseWithOpenTerms(request);
    return handler(request);
  });

/** Writes that the back end takes alone: they go on while the unit is away. */
export const managing =
  (handler: UserHandler): UserHandler =>
  (request) => {
    refuseWithOpenTerms(request);
    if (!mayConfigure(request.account)) throw new Refusal('accessNotAllowed', 'You may not configure');
    return handler(request);
  };

/** Writes to devices, rooms and rules. */
export const configuring = (handler: UserHandler): UserHandler => online(managing(handler));

/** Writes to users and to the profile of the home. */
export const owning =
  (handler: UserHandler): UserHandler =>
  (request) => {
    refuseWithOpenTerms(request);
    if (!isOwner(request.account)) throw new Refusal('accessNotAllowed', 'Only the owner may do this');
    return handler(request);
  };
