// All operations are @public: the back end offers them, whether the app asks for them or not.
import { pick } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import {
  answerOf,
  answersOf,
  readEntityState,
  readFriend,
  readHome,
  readHomeSetup,
  readMember,
  readRelationship,
  readStates,
  readUser,
} from '../../records/readRecords.ts';
import type { Friend, Home, HomeSetup, Member, Relationship, User } from '../../records/records.ts';
import { languageService } from '../../text/languageService.ts';
import { newId } from '../../text/uniqueId.ts';
import { unlessGone } from './failureOf.ts';
import { requestLocalShc, requestServerAuth } from './requestLayer.ts';
import { account, api, data, entity, join, plainQuery } from './servers.ts';

const { LONG_TIMEOUT, MEDIUM_TIMEOUT, SHORT_TIMEOUT } = staticConfig.generalStatic;
const API = staticConfig.endpoints.serviceApiEndPoint;
const DATA = staticConfig.endpoints.serviceDataEndPoint;
const ACCOUNT = staticConfig.endpoints.accountManagementEndPoint;
const LOCAL = staticConfig.endpoints.localEndPoint;

export interface TokenAnswer {
  access_token: string;
  expires_in: number;
  refresh_token?: string;
}
/** One home or member state to write. */
export interface StateItem {
  name: string;
  type: '/entity/Constant';
  constant: { value: unknown };
}
export interface PushSubscription {
  id?: string;
  account: string;
  channel: 'Push';
  channelProperties: { platform: string; deviceId: string; token: string };
  /** `type` is a JSON list of filter names. */
  filters: { type: string };
}
type Query = Record<string, string | number>;

const userDataFields = [
  'emailAddress',
  'firstName',
  'lastName',
  'title',
  'gender',
  'street',
  'number',
  'postalCode',
  'location',
  'telephoneNumber',
  'mobileTelephoneNumber',
  'culture',
  'countryCode',
  'newsletterSubscribed',
  'latestTaCAccepted',
  'storeAccountName',
  'isEmailConfirmed',
  'partner',
];

const userEntity = ({ accountName, tenantId, data: given }: User): User => ({
  accountName,
  password: '',
  tenantId: tenantId || newId(),
  data: pick({ ...given, partner: given?.['partner'] || '' } as Record<string, any>, userDataFields),
});

const friend = (accountName: string, permission: string, name: string): Friend => ({
  accountName,
  config: { name, permission },
});

const relationship = (accountName: string, serialNumber: string, pin: string): Relationship => ({
  accountName,
  serialNumber,
  config: { permission: 'All', name: 'Brivola Controller', code: pin },
});

const virtualRelationship: Relationship = {
  accountName: '',
  config: { permission: 'All', name: 'Virtual SHC', isVirtualShc: true, restoreConfig: false },
};

const pushSubscription = (
  accountName: string,
  platform: string,
  deviceId: string,
  token: string,
  filters: PushSubscription['filters'],
): PushSubscription => ({
  account: accountName,
  channel: 'Push',
  channelProperties: { platform, deviceId, token },
  filters,
});

const queryOf = (query?: Query) => (query ? plainQuery(query) : '');

// The account's user
export const getUser = () => account.ask('GET', ACCOUNT.USER_PATH).then(answerOf(readUser));
export const createUser = async (user: User) => {
  if (!user?.data) throw new Error("User entity can't be created");
  return account.tell('PUT', ACCOUNT.USER_PATH, userEntity(user));
};
export const resendConfirmationEmail = () =>
  account.tell('POST', `${ACCOUNT.USER_PATH}/${ACCOUNT.RESEND_CONFIRMATION_EMAIL}`);
export const deleteStoreAccount = () => account.tell('DELETE', ACCOUNT.USER_STORE_PATH).catch(unlessGone);
export const deleteUser = () => account.tell('DELETE', ACCOUNT.USER_PATH).catch(unlessGone);

// Guests
export const getFriends = () => account.ask('GET', ACCOUNT.FRIENDS_PATH).then(answersOf(readFriend));
export const createFriend = (accountName: string, permission: string, name: string) =>
  account.tell(
    'POST',
    `${ACCOUNT.FRIENDS_PATH}?redirecturl=${encodeURIComponent(staticConfig.paths.redirectURL)}`,
    friend(accountName, permission, name),
  );
export const updateFriend = (accountName: string, permission: string, name: string) =>
  account.tell('PUT', ACCOUNT.FRIENDS_PATH, friend(accountName, permission, name));
export const deleteFriend = (accountName: string) =>
  account.tell('DELETE', entity(ACCOUNT.FRIENDS_PATH, accountName), undefined, {
    timeout: MEDIUM_TIMEOUT,
  });

// The account's central unit
/** With `stop` nobody is told that there is none. */
export const getRelationship = (stop?: boolean) =>
  account.ask('GET', ACCOUNT.RELATIONSHIP_PATH, undefined, { stop }).then(answersOf(readRelationship));
export const createRelationship = (
  accountName: string,
  serialNumber: string,
  pin: string,
  restoreConfig: boolean,
) => {
  const { config, ...unit } = relationship(accountName, serialNumber, pin);
  const body = { ...unit, config: { ...config, restoreConfig } };
  return account.tell('POST', ACCOUNT.RELATIONSHIP_PATH, body, { stop: true });
};
export const createVShcRelationship = () =>
  account.tell('POST', ACCOUNT.RELATIONSHIP_PATH, virtualRelationship);
export const putRelationship = (accountName: string, serialNumber: string, pin: string, id: string) =>
  account.tell('PUT', entity(ACCOUNT.RELATIONSHIP_PATH, id), relationship(accountName, serialNumber, pin));
export const deleteRelationship = () => account.tell('DELETE', ACCOUNT.RELATIONSHIP_PATH).catch(unlessGone);
/** Fails with the answer, which may be nothing, when no configuration is stored. */
export const getUserShcConfiguration = async () => {
  const answer = await account.ask('GET', ACCOUNT.SHC_CONFIG_PATH);
  if (!answer || answer.errorcode) throw answer;
  return answer;
};
export const saveUserShcConfiguration = (configuration: object) =>
  account.tell('POST', ACCOUNT.SHC_CONFIG_PATH, configuration);

// Partners and opt-ins
export const getPartners = (culture = languageService.getCurrentCulture()) =>
  account.ask<any[]>('GET', API.PARTNER + plainQuery({ lang: culture }));
export const getPartner = (id: string, culture = languageService.getCurrentCulture()) =>
  account.ask('GET', join(API.PARTNER, id) + plainQuery({ lang: culture }));
export const putOptin = (id: string | number, optin: { accepted: boolean }) =>
  account.ask('PUT', join(API.PARTNER, 'optins', id), optin, { timeout: SHORT_TIMEOUT });

// Tokens
export const getToken = (mode: string, credentials: string, body: string) =>
  requestServerAuth<TokenAnswer>('POST', API.GET_TOKEN_URL, LONG_TIMEOUT, body, {}, mode, credentials);
export const refreshToken = (mode: string, credentials: string, body: string) =>
  requestServerAuth<TokenAnswer>(
    'POST',
    API.GET_TOKEN_URL,
    LONG_TIMEOUT,
    body,
    { stop: true },
    mode,
    credentials,
  );

// Household
export const getHome = () => api.ask('GET', API.HOME_PATH).then(answerOf(readHome));
export const putHome = (home: Home) => api.tell('PUT', entity(API.HOME_PATH, home.id), home);
export const getHomeSetup = () => api.ask('GET', API.HOME_SETUP_PATH).then(answerOf(readHomeSetup));
export const putHomeSetup = (setup: HomeSetup) =>
  api.tell('PUT', entity(API.HOME_SETUP_PATH, setup.id), setup);
export const getHomeState = () => api.ask('GET', API.HOME_STATE_PATH).then(answerOf(readStates));
export const getHomeStateOf = (name: string) => api.ask('GET', API.HOME_STATE_PATH + plainQuery({ name }));
export const putHomeState = (item: StateItem) => api.tell('PUT', API.HOME_STATE_PATH, item);
export const getMember = (id: string) =>
  api.ask('GET', entity(API.MEMBER_PATH, id)).then(answerOf(readMember));
export const getAllMembers = () => api.ask('GET', API.MEMBER_PATH).then(answersOf(readMember));
export const putMember = (member: Member) => api.tell('PUT', API.MEMBER_PATH, member);
export const postMember = (member: Member) => api.tell('POST', API.MEMBER_PATH, member);
export const getMemberState = (id: string) =>
  api.ask('GET', entity(API.MEMBER_PATH, id, 'state')).then(answerOf(readStates));
export const getMemberStates = () =>
  api.ask('GET', `${API.MEMBER_PATH}/states`).then(answersOf(readEntityState));
export const putMemberState = (id: string, item: StateItem) =>
  api.tell('PUT', entity(API.MEMBER_PATH, id, 'state'), item);
export const setMemberActive = (id: string, value: boolean) =>
  putMemberState(id, { name: 'active', type: '/entity/Constant', constant: { value } });
export const pairDevice = (phone: { deviceId: string; deviceInfo: string }) =>
  api.tell('PUT', API.PAIR_DEVICE_PATH, phone);
export const unpairDevice = () => api.tell('PUT', API.UNPAIR_DEVICE_PATH);
export const postSignalLocation = (signal: object) => api.tell('POST', API.SIGNAL_LOCATION_PATH, signal);

// Presence history
export const getHomePresenceData = (query?: Query) =>
  data.ask<any[]>('GET', DATA.HOME_PRESENCE_PATH + queryOf(query));
export const getMemberPresenceData = (id: string, query?: Query) =>
  data.ask<any[]>('GET', join(DATA.MEMBER_PRESENCE_PATH, id) + queryOf(query));
export const deleteHomePresenceData = () => data.tell('DELETE', DATA.HOME_PRESENCE_PATH);
export const deleteAllMemberPresenceData = () => data.tell('DELETE', DATA.MEMBER_PRESENCE_PATH);

// Push subscriptions
export const getAllSubscriptions = (accountName?: string, channel?: string, timeout?: number) => {
  const query = plainQuery({ accountname: accountName, channel });
  return api.ask<PushSubscription[]>('GET', API.SUBSCRIPTION + query, undefined, { timeout });
};
export const postSubscription = (...subscription: Parameters<typeof pushSubscription>) =>
  api.tell('POST', API.SUBSCRIPTION, pushSubscription(...subscription), { isSilent: true });
export const putSubscription = async (
  accountName: string,
  platform: string,
  deviceId: string,
  token: string,
  id: string | undefined,
  filters: PushSubscription['filters'],
) => {
  if (!id) return undefined;
  const subscription = pushSubscription(accountName, platform, deviceId, token, filters);
  return api.tell('PUT', entity(API.SUBSCRIPTION, id), { ...subscription, id }, { isSilent: true });
};
export const unsubscribeFromPushNotifications = (id: string, timeout?: number) =>
  api.tell('DELETE', entity(API.SUBSCRIPTION, id), undefined, { timeout, isSilent: true }).catch(unlessGone);

// A central unit in the local network, and the key for joining devices to the Wi-Fi

/** Anybody may answer there: no error handler acts on what a stranger says. */
const askLocally = (address: string, path: string) =>
  requestLocalShc('GET', address, path, LONG_TIMEOUT, undefined, false, { stop: true });
export const getLocalShcStatus = (address: string) => askLocally(address, LOCAL.STATUS_PATH);
export const getLocalShcAvailableWifiNetworks = (address: string) => askLocally(address, LOCAL.NETWORKS_PATH);
export const getAESSymmetricKey = (pin: string) => api.ask('GET', join(API.WIFI, pin));
