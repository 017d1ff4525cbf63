/*
 * Reads what an event or a deletion link says about entities, without keeping any state. Data that
 * is absent or has another form leads to undefined, false or an empty result. The two error
 * readers share one parser and one comparison of ids, and then decide by entity type and code
 * whether the error concerns the id that the caller asks about.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { getIdFromLinkPath } from '../../text/linkHelpers.ts';
import type { WebSocketEvent } from './webSocketEvent.ts';

interface ErrorEntry {
  entityType?: string;
  id?: string;
  errorCode?: string;
  errorParameters?: any[];
}

interface DeviceError {
  id: string;
  entityType?: string;
  errorCode: string;
  errorParameters: any[];
}

/** Whether a list of the event's data names the entity: "deleted" holds links, the others hold records. */
export function isEntityWithStatus(
  event: WebSocketEvent,
  list: string,
  id: string,
  source?: string,
): boolean {
  const entries = event.data?.[list];
  if (!Array.isArray(entries) || (source !== undefined && event.source !== source)) return false;
  return entries.some((entry) => (list === 'deleted' ? getIdFromLinkPath(entry) : entry?.id) === id);
}

/** The id of the member that the source names; "" for the home itself, nothing for any other source. */
export function getHomeSource(source: string | undefined): string | undefined {
  // The leading slash makes the first part empty: "/home/member/7" gives "7", and "/home/member"
  // gives "".
  const [, kind, second, id] = source?.split('/') ?? [];
  if (kind !== 'home' && kind !== 'homes') return undefined;
  return second === 'member' ? (id ?? '') : '';
}

function errorEntryOf(event: WebSocketEvent): ErrorEntry | undefined {
  try {
    // Without the property, parsing undefined throws, so that case ends in the catch just like
    // malformed text.
    const parsed = JSON.parse(event.properties?.errorEntry);
    // Only the first entry of a list counts; an empty list and a JSON null both become undefined.
    return (Array.isArray(parsed) ? parsed[0] : parsed) ?? undefined;
  } catch {
    return undefined;
  }
}

/**
 * Lets both spellings of an id match: "ab-12" equals "ab12".
 */
const withoutHyphens = (id: string | undefined) => id?.replaceAll('-', '');
const isAbout = (entry: ErrorEntry, id: string) => withoutHyphens(entry.id) === withoutHyphens(id);

export function getErrorOfInteraction(event: WebSocketEvent, interactionId: string): string | undefined {
  const entry = errorEntryOf(event);
  if (entry?.entityType !== 'Interaction') return undefined;
  const { duplicateSensorCombinationError } = staticConfig.generalStatic;
  // The duplicate sensor error counts for whichever interaction is asked about, even when the
  // entry names another id.
  const concerned = isAbout(entry, interactionId) || entry.errorCode === duplicateSensorCombinationError;
  return concerned ? entry.errorCode : undefined;
}

/** Some refusals don't say what they are about. */
export const namesEntity = (event: WebSocketEvent): boolean => Boolean(errorEntryOf(event)?.entityType);

export function getErrorOfDevice(event: WebSocketEvent, deviceId: string): DeviceError | undefined {
  const entry = errorEntryOf(event);
  if (!entry) return undefined;
  const { entityType, errorCode = '', errorParameters = [] } = entry;
  const codes = staticConfig.generalStatic;
  // The two count limits and the product error match by code alone. The result therefore carries
  // the id that was asked for, not the one in the entry.
  const concerned =
    entityType === 'BaseDevice' || entityType === 'LogicalDevice'
      ? isAbout(entry, deviceId) ||
        errorCode === codes.maximumDeviceCountReachedErrorMessage ||
        errorCode === codes.maximumRouterCountReachedErrorMessage
      : entityType === 'Product' && errorCode === codes.addinValidationErrorMessage;
  return concerned ? { id: deviceId, entityType, errorCode, errorParameters } : undefined;
}

/** The ids of deleted entities by their kind, "device" for "/device/{id}". */
export function groupDeletedEntityIds(links: readonly string[]): Record<string, string[]> {
  // Without a prototype, a kind such as "constructor" finds nothing inherited and gets a list of
  // its own.
  const groups: Record<string, string[]> = Object.create(null);
  for (const link of links) {
    const kind = link.split('/').at(-2);
    if (kind) (groups[kind] ??= []).push(getIdFromLinkPath(link));
  }
  return groups;
}
