/**
 * Wraps the browser's callback-style geolocation in a promise: coordinates are cut down to
 * latitude and longitude, and an error code is turned into a readable message, with a general one
 * for codes not listed here.
 */
const reasons: Record<number, string> = {
  1: 'Geolocation failed with DENIED status',
  2: 'Location information is unavailable.',
  3: 'The request to get user location timed out.',
};

export function currentPosition(): Promise<{ lat: number; lng: number }> {
  return new Promise((resolve, reject) => {
    if (!navigator.geolocation) return reject(new Error('Geolocation failed with UNAVAILABLE status'));
    navigator.geolocation.getCurrentPosition(
      ({ coords }) => resolve({ lat: coords.latitude, lng: coords.longitude }),
      ({ code }) => reject(new Error(reasons[code] ?? 'An unknown error occurred.')),
    );
  });
}
