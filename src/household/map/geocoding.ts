import { staticConfig } from '../../config/staticConfig.ts';
import type { Address, Coordinates } from '../../records/records.ts';

const { MEDIUM_TIMEOUT } = staticConfig.generalStatic;

export interface Place {
  address: Required<Address>;
  location: Coordinates;
}

/** The user, or whoever set up the phone, does not let the app know where it is. */
export class PositionDenied extends Error {}

const reasons: Record<number, string> = {
  2: 'Location information is unavailable.',
  3: 'The request to get user location timed out.',
};

/** Where this phone is. It may never answer: not even to say that it won't. */
export function currentPosition(): Promise<Coordinates> {
  return new Promise((resolve, reject) => {
    if (!navigator.geolocation) return reject(new Error('Geolocation failed with UNAVAILABLE status'));
    const timer = setTimeout(() => reject(new Error(reasons[3])), MEDIUM_TIMEOUT);
    navigator.geolocation.getCurrentPosition(
      ({ coords }) => {
        clearTimeout(timer);
        resolve({ lat: coords.latitude, lng: coords.longitude });
      },
      ({ code }) => {
        clearTimeout(timer);
        reject(
          code === 1
            ? new PositionDenied('Geolocation failed with DENIED status')
            : new Error(reasons[code] ?? 'An unknown error occurred.'),
        );
      },
    );
  });
}

/** The map service is a stranger: it gets no token of ours. */
async function ask<T>(path: string, query: Record<string, string>): Promise<T> {
  const { paths, constants } = staticConfig;
  const parameters = new URLSearchParams(constants.mapKey ? { ...query, key: constants.mapKey } : query);
  const answer = await fetch(`${paths.mapServerIp}/${path}?${parameters}`, {
    signal: AbortSignal.timeout(MEDIUM_TIMEOUT),
  });
  return (await answer.json()) as T;
}

interface GeocoderAnswer {
  status: string;
  results: {
    formattedAddress: string;
    components: { types: string[]; longName: string }[];
    location: Coordinates;
  }[];
}

async function firstPlace(path: string, query: Record<string, string>, what: string): Promise<Place> {
  let status = 'ERROR';
  try {
    const answer = await ask<GeocoderAnswer>(path, query);
    ({ status } = answer);
    const { formattedAddress, components, location } = answer.results[0]!;
    const partOf = (type: string) => components.find(({ types }) => types.includes(type))?.longName ?? '';
    const address = {
      text: formattedAddress,
      postCode: partOf('postal_code'),
      country: partOf('country'),
    };
    return { address, location };
  } catch {
    // Its own words may hold the address, which belongs into no log.
    throw new Error(`${what} failed with status ${status}`);
  }
}

/** The place is the one asked about: that of the nearest address can lie across the street. */
export async function geocodePosition(location: Coordinates): Promise<Place> {
  const query = { lat: String(location.lat), lng: String(location.lng) };
  const { address } = await firstPlace('reverse', query, 'Reverse Geocoding');
  return { address, location };
}

export const geocodeAddress = (text: string): Promise<Place> =>
  firstPlace('geocode', { text }, 'Address Geocoding');

export async function suggestPlaces(text: string): Promise<string[]> {
  const found = await ask<{ description: string }[]>('suggest', { text });
  return found.map(({ description }) => description);
}

/** The address of a picture of the map, as the map library fills it in. */
export function tileAddress(): string {
  const { paths, constants } = staticConfig;
  const key = constants.mapKey && `?key=${encodeURIComponent(constants.mapKey)}`;
  return `${paths.mapServerIp}/{z}/{x}/{y}${key}`;
}
