/*
 * Answers position requests in the form of the web's geolocation, but from the phone's native
 * service. Once `servePositions` has run, callers of `navigator.geolocation` land in
 * `getCurrentPosition`, which turns the native record or rejection into the web's shape. The
 * service is looked up anew at each request.
 */
import { type NativeLocation, type NativeLocationError, phone } from './phone.ts';

const codes = { PERMISSION_DENIED: 1, POSITION_UNAVAILABLE: 2, TIMEOUT: 3 } as const;

/**
 * The codes stand on the class and on each instance, so `error.code === error.TIMEOUT` works as
 * with the web's own errors.
 */
export class PositionError {
  static readonly PERMISSION_DENIED = codes.PERMISSION_DENIED;
  static readonly POSITION_UNAVAILABLE = codes.POSITION_UNAVAILABLE;
  static readonly TIMEOUT = codes.TIMEOUT;
  readonly PERMISSION_DENIED = codes.PERMISSION_DENIED;
  readonly POSITION_UNAVAILABLE = codes.POSITION_UNAVAILABLE;
  readonly TIMEOUT = codes.TIMEOUT;
  readonly code: number | null;
  readonly message: string;

  /**
   * The defaults also take effect for `undefined`: a rejection without details gives the code null
   * and an empty message.
   */
  constructor(code: number | null = null, message = '') {
    this.code = code;
    this.message = message;
  }
}

export interface Position {
  coords: {
    latitude: number;
    longitude: number;
    altitude: number | null;
    accuracy: number;
    heading: number | null;
    speed: number | null;
    altitudeAccuracy: number | null;
  };
  timestamp: number;
}

const toPosition = ({ timestamp, velocity, ...place }: NativeLocation): Position => ({
  coords: { ...place, speed: velocity },
  timestamp,
});

/** The phone's service takes no options: no time-out, no age, no accuracy. */
export function getCurrentPosition(
  success: (position: Position) => void,
  failure?: (error: PositionError) => void,
  _options?: unknown,
): void {
  const { geolocationPlugin } = phone();
  if (!geolocationPlugin) {
    failure?.(new PositionError(codes.POSITION_UNAVAILABLE, 'The phone offers no position service'));
    return;
  }
  // As the second argument of `then`, the failure handler does not hear of errors thrown by
  // `success`.
  geolocationPlugin.getLocation().then(
    (location) => success(toPosition(location)),
    (error?: Partial<NativeLocationError>) => failure?.(new PositionError(error?.code, error?.message)),
  );
}

/** Puts the phone's service in the place of the web view's own, which would ask for a second permission. */
export function servePositions(): void {
  if (!phone().geolocationPlugin) return;
  // Browsers define `geolocation` as a getter without a setter, so a plain assignment would not
  // replace it.
  Object.defineProperty(navigator, 'geolocation', { value: { getCurrentPosition }, configurable: true });
}
