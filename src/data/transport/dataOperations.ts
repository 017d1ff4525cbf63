// All operations are @public: the back end offers them, whether the app asks for them or not.
import { mapValues } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import { type LogEntry, logUpload } from '../../log/logUpload.ts';
import {
  answerOf,
  answersOf,
  readHash,
  readPlugin,
  readPluginMetadata,
  readStorageEntry,
} from '../../records/readRecords.ts';
import type { Device, UserStorageEntry } from '../../records/records.ts';
import { asSegment, getEntityIdFromDevice } from '../../text/linkHelpers.ts';
import { requestServerResources } from './requestLayer.ts';
import { api, data, entity, formQuery, join, plainQuery } from './servers.ts';

const { generalStatic, endpoints } = staticConfig;
const { EXTRA_LONG_TIMEOUT, LONG_TIMEOUT, MEDIUM_TIMEOUT } = generalStatic;
const API = endpoints.serviceApiEndPoint;
const DATA = endpoints.serviceDataEndPoint;

export interface InsightSubscription {
  id: string;
  insight: string;
}

// Plug-in bundles
export const getPluginHash = () =>
  requestServerResources('GET', '/hash', LONG_TIMEOUT).then(answerOf(readHash));
export const getPluginMetadata = (shcType?: string) => {
  const core = staticConfig.constants.version.split('-', 1)[0]!;
  return requestServerResources(
    'GET',
    `/${formQuery({ core, shcType: shcType || undefined })}`,
    EXTRA_LONG_TIMEOUT,
  ).then(answerOf(readPluginMetadata));
};
/** Each plug-in as its id, "@" and a version. */
export const getPlugins = (plugins: string[]) =>
  requestServerResources(
    'GET',
    `/@bundle/custom/?id=${plugins.map(asSegment).join('&id=')}`,
    EXTRA_LONG_TIMEOUT,
  ).then(answersOf(readPlugin));
export const getAllPlugins = (core?: string, shcType?: string) =>
  requestServerResources(
    'GET',
    `/@bundle/latest${formQuery({ core: core || undefined, shcType: shcType || undefined })}`,
    MEDIUM_TIMEOUT,
  ).then(answersOf(readPlugin));

// User storage
export const getUserStorageData = (partition?: string, key?: string) =>
  api
    .ask('GET', join(API.USERSTORAGE_PATH, partition, partition === undefined ? undefined : key))
    .then(answersOf(readStorageEntry));
export const putUserStorageData = (entries: UserStorageEntry[]) =>
  api.tell('PUT', API.USERSTORAGE_PATH, entries, { isSilent: true });
export const deleteUserStorage = (partition?: string, key?: string) =>
  api.tell('DELETE', join(API.USERSTORAGE_PATH, partition, key), undefined, { isSilent: true });

// Device histories
interface DeviceHistory {
  device: Device;
  /** Without it, all of the device. */
  capabilityType?: string;
  /** Tells the capability from others of its type. */
  qualifier?: string;
  /** Of the state that is asked for. */
  dataName?: string;
  start?: string;
  end?: string;
  page?: number;
  pagesize?: number;
}
const entityIdOf = ({ device, capabilityType, qualifier }: DeviceHistory) =>
  [getEntityIdFromDevice(device), capabilityType, capabilityType && qualifier].filter(Boolean).join('.');
const pathOf = ({ capabilityType }: DeviceHistory) =>
  capabilityType ? DATA.CAPABILITY_PATH : DATA.DEVICE_PATH;

export const getDeviceActivities = (history: DeviceHistory & { eventType?: string }) => {
  const { start, end, page, pagesize, eventType = generalStatic.EVENT_TYPE_STATE_TYPE, dataName } = history;
  const entityId = entityIdOf(history);
  const query = formQuery({ entityId, start, end, page, pagesize, eventType, dataName });
  return data.ask<any[]>('GET', pathOf(history) + query);
};
export const getDeviceActivityDatesSurvey = (history: DeviceHistory & { includeData?: boolean }) => {
  const { start, end, page, pagesize, includeData, dataName } = history;
  const entityId = entityIdOf(history);
  const query = formQuery({ entityId, start, end, page, pagesize, includeData, dataName });
  return data.ask<{ records: string[] }>('GET', `${DATA.SURVEY_PATH}/${pathOf(history)}${query}`);
};
export const getDeviceActivitySurvey = (path: string, start?: string, end?: string) =>
  data.ask('GET', `${DATA.SURVEY_PATH}/${path}${formQuery({ start, end })}`);

// Meter histories
export interface MeterReport {
  DataSource: { Data: string; Type?: string | { Type: string }[] };
}
interface Meter {
  path: string;
  idName: 'meterid' | 'serialNumber';
  hasSeries?: true;
  isAggregated?: true;
}
const { ENERGY, POWER, STORAGE, WATER } = generalStatic.utilityDeviceType;
const meters: Record<string, Meter> = {
  [ENERGY]: { path: DATA.ENERGY_PATH, idName: 'meterid', hasSeries: true, isAggregated: true },
  [POWER]: { path: DATA.POWER_PATH, idName: 'meterid', hasSeries: true },
  [STORAGE]: { path: DATA.STORAGE_PATH, idName: 'meterid' },
  [WATER]: { path: DATA.WATER_PATH, idName: 'serialNumber', isAggregated: true },
};

/** The address of a report's readings and the parameters that name them; none for an unknown kind of meter. */
function readingsOf({ DataSource }: MeterReport, meterId: string, aggregation?: string, typeIndex?: number) {
  const meter = meters[DataSource.Data];
  if (!meter) return undefined;
  const { Type } = DataSource;
  const series = typeof Type === 'object' ? Type[typeIndex ?? -1]?.Type : Type;
  return {
    path: join(meter.path, (meter.hasSeries && series) || undefined),
    names: { [meter.idName]: meterId, ...(meter.isAggregated && { aggregation }) },
  };
}

export const getUtilityActivities = (
  report: MeterReport,
  meterId: string,
  aggregation?: string,
  start?: string,
  end?: string,
  page?: number,
  pagesize?: number,
  typeIndex = 0,
) => {
  const readings = readingsOf(report, meterId, aggregation, typeIndex);
  if (!readings) return data.ask('GET', undefined);
  const parameters = { ...readings.names, start, end, page, pagesize };
  // Page 0 counts; any other 0 or empty text means "not set".
  const set = mapValues(parameters, (value, name) => (name === 'page' ? value : value || undefined));
  return data.ask<{ data: any[] }[]>('GET', readings.path + plainQuery(set));
};
export const getUtilityDataSurvey = (
  report: MeterReport,
  meterId: string,
  aggregation?: string,
  typeIndex?: number,
) => {
  const readings = readingsOf(report, meterId, aggregation, typeIndex);
  return data.ask<{ minDate?: string }>(
    'GET',
    readings && `${readings.path}/survey${plainQuery(readings.names)}`,
  );
};

// Deleting histories
export const deleteAllActivitiesData = () => data.tell('DELETE', DATA.DELETE_ACTIVITIES);
export const deleteAllHEMData = () => data.tell('DELETE', DATA.HEM_PATH);
export const deleteAllEnergyData = (suffix: string) => data.tell('DELETE', DATA.ENERGY_PATH + suffix);
export const deleteAllPowerData = (suffix: string) => data.tell('DELETE', DATA.POWER_PATH + suffix);
export const deleteAllStorageData = (suffix: string) => data.tell('DELETE', DATA.STORAGE_PATH + suffix);

// Camera images: addresses of the API on the data server. `cameraid` is a capability's id
export const getThumbnails = (cameraid?: string, page?: number, pageSize?: number, size?: string) =>
  data.ask<any[]>('GET', API.IMAGE_THUMBNAIL_PATH + formQuery({ cameraid, page, pageSize, size }));
export const getAllImageMetaData = (cameraid?: string) =>
  data.ask<any[]>('GET', API.IMAGE_METADATA_PATH + formQuery({ cameraid }));
export const getThumbnailById = (id: string, size?: string) =>
  data.ask('GET', entity(API.IMAGE_PATH, id, API.THUMBNAIL_PATH + formQuery({ size })));
export const getRawImageById = (id: string) => data.ask('GET', entity(API.IMAGE_PATH, id, API.RAW_PATH));
export const getRawImage = (cameraid?: string, page?: number, pageSize?: number) =>
  data.ask('GET', API.IMAGE_PATH + formQuery({ cameraid, page, pageSize }));
export const getImageSurvey = (id: string) => data.ask('GET', entity(API.IMAGE_PATH, id, 'survey'));
export const deleteImageById = (id: string) => data.tell('DELETE', entity(API.IMAGE_PATH, id));
/** All images without arguments. */
export const deleteMultipleImages = (camera?: string, cameraid?: string, start?: string, end?: string) =>
  data.tell('DELETE', API.IMAGE_PATH + plainQuery({ camera, cameraid, start, end }));

// Insights
const insightSubscriptions = `${DATA.INSIGHTS_PATH}/${DATA.SUBSCRIPTION}`;
export const getAvailableInsights = () => data.ask('GET', DATA.INSIGHTS_PATH);
export const getInsightSubscriptions = () => data.ask<InsightSubscription[]>('GET', insightSubscriptions);
export const createInsightSubscription = (insight: { id: string }) =>
  data.tell('POST', insightSubscriptions, { insight: insight.id });
export const updateInsightSubscription = (subscription: InsightSubscription) =>
  data.tell('PUT', entity(insightSubscriptions, subscription.id));
export const deleteInsightSubscription = (subscription: InsightSubscription) =>
  data.tell('DELETE', entity(insightSubscriptions, subscription?.id));
export const getInsightsResults = (insight?: string) =>
  data.ask('GET', insight ? entity(DATA.INSIGHTS_PATH, insight, 'result') : DATA.INSIGHTS_PATH);

// Which histories the back end keeps, by kind ("device", "utility") and sub-kind
export const createSubscription = (type: string, subTypes?: string[]) =>
  data.tell('POST', DATA.SUBSCRIPTION, {
    type,
    subTypes: subTypes?.length ? subTypes.map((subType) => ({ type: subType })) : undefined,
  });
export const retrieveSubscription = () => data.ask<{ type: string }[]>('GET', DATA.SUBSCRIPTION);
export const deleteSubscription = (type?: string, subType?: string) =>
  data.tell('DELETE', join(DATA.SUBSCRIPTION, type, subType));
export const extractOnetimeData = (type?: string, subType?: string) =>
  data.tell('GET', join(DATA.SUBSCRIPTION, 'onetimerequest', type, subType));

// Weather
const cultureOf = (language?: string) => (language ? generalStatic.languageCultureName[language] : undefined);

export const getWeatherByGeoLocation = (
  latitude: number,
  longitude: number,
  responseScope?: string,
  language?: string,
  timeout?: number,
) => {
  const query = plainQuery({ latitude, longitude, responseScope, lang: cultureOf(language) });
  return data.ask('GET', `${DATA.WEATHER_PATH}/geolocation${query}`, undefined, { timeout });
};
export const getWeatherByAddress = (
  country?: string,
  zipcode?: string,
  city?: string,
  street?: string,
  houseno?: string,
  poi?: string,
  responseScope?: string,
  language?: string,
) => {
  const place = { country, zipcode, city, street, houseno, poi, responseScope };
  const query = plainQuery({ ...place, lang: cultureOf(language) });
  return data.ask('GET', `${DATA.WEATHER_PATH}/address${query}`);
};

export const sendLogsToServer = (entries: readonly LogEntry[]) =>
  data.tell('POST', DATA.LOGFILE_PATH, logUpload(entries));
