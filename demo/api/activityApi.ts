/*
 * Answers what happened in the home from the kept history of its capability states. The entity id
 * in the query picks a device and its capabilities, their states within the time range become
 * records, and these are sorted newest first. Nothing is stored here: deleting just moves
 * home.keptSince.activities to now, and later requests look back no further than that.
 */
import { endpoints } from '../../src/config/endpoints.ts';
import { generalStatic } from '../../src/config/generalStatic.ts';
import type { Capability, Device } from '../../src/records/records.ts';
import { type Home, idOfLink } from '../home/home.ts';
import type { UserRequest } from '../home/world.ts';
import type { Handler } from '../server/routes.ts';
import { cutPage, timeRange } from './paging.ts';

const paths = endpoints.serviceDataEndPoint;
const keptFor = 60 * 86_400_000;
const eventType = generalStatic.EVENT_TYPE_STATE_TYPE;

const entityIdOf = ({ manufacturer, type, serialNumber }: Device) =>
  [manufacturer, type, serialNumber].join('.');

/** The device's entity id, then perhaps a capability type and what tells like capabilities apart. */
function capabilitiesOf(home: Home, entityId: string): { capability: Capability; entityId: string }[] {
  // The dot added to both sides keeps serial number 12 from answering for 123: "M.T.123." does not
  // start with "M.T.12.".
  const device = [...home.devices.values()].find((each) => `${entityId}.`.startsWith(`${entityIdOf(each)}.`));
  if (!device) return [];
  const own = entityIdOf(device);
  // For the device "M.T.12" the id "M.T.12.Switch" leaves the type "Switch" and no qualifier; the
  // bare device id leaves an empty type, which lets all its capabilities through.
  const [type, qualifier] = entityId.slice(own.length + 1).split('.');
  return (device.capabilities ?? [])
    .map((link) => home.capabilities.get(idOfLink(link))!)
    .filter((each) => !type || each.type === type)
    .filter((each) => !qualifier || Object.values(each.config).map(String).includes(qualifier))
    .map((capability) => ({ capability, entityId: `${own}.${capability.type}` }));
}

function activities({ home, query }: UserRequest) {
  const range = timeRange(query, Math.max(Date.now() - keptFor, home.keptSince.activities));
  const wanted = query.get('dataName');
  // Only an explicit false leaves a capability out; a missing setting counts as on.
  return capabilitiesOf(home, query.get('entityId') ?? '')
    .filter(({ capability }) => capability.config.activityLogActive !== false)
    .flatMap(({ capability, entityId }) =>
      Object.keys(home.capabilityStates.get(capability.id) ?? {})
        .filter((name) => !wanted || name === wanted)
        .flatMap((name) =>
          home.history(capability.id, name, ...range).map(({ time, value }) => ({
            eventTime: new Date(time).toISOString(),
            dataValue: String(value),
            dataName: name,
            eventType,
            entityId,
          })),
        ),
    )
    .toSorted((a, b) => b.eventTime.localeCompare(a.eventTime));
}

const list: Handler<UserRequest> = (request) => cutPage(activities(request), request.query);
/**
 * Gives the times alone, and all of them at once instead of a page.
 */
const survey: Handler<UserRequest> = (request) => ({
  records: activities(request).map(({ eventTime }) => eventTime),
});

/** What happened in the home: every change of every state, for 60 days. */
export const activityApi: Record<string, Handler<UserRequest>> = {
  [`GET ${paths.DEVICE_PATH}`]: list,
  [`GET ${paths.CAPABILITY_PATH}`]: list,
  [`GET ${paths.SURVEY_PATH}/:kind`]: survey,
  [`DELETE ${paths.DELETE_ACTIVITIES}`]: ({ home }) => {
    home.keptSince.activities = Date.now();
  },
};
