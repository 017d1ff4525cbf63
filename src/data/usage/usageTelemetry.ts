import { staticConfig } from '../../config/staticConfig.ts';
import { loggablePath } from '../../history/loggablePath.ts';
import { withoutPin } from '../transport/requestLayer.ts';

interface TelemetryItem {
  headers?: Record<string, string>;
  address?: string;
}

interface TelemetrySettings {
  instrumentationKey: string;
  enableAutoRouteTracking: boolean;
  enableRequestHeaderTracking: boolean;
  enableResponseHeaderTracking: boolean;
  enableAjaxTracking: boolean;
  enableClickTracking: boolean;
  loggingLevelConsole: number;
  loggingLevelTelemetry: number;
  diagnosticLogInterval: number;
  /** Sees each item before it is recorded. */
  filter(item: TelemetryItem): TelemetryItem;
}

interface TelemetrySession {
  trackPageView(): void;
  stop(): void;
}

declare global {
  /** The telemetry client, where the host page brings one along. */
  // oxlint-disable-next-line no-var
  var telemetryClient: { start(settings: TelemetrySettings): TelemetrySession } | undefined;
}

let session: TelemetrySession | undefined;

/** Tokens, PINs and sign-in codes stay out of the records; the codes stand in queries, too. */
export function withoutSecrets({ headers = {}, address, ...item }: TelemetryItem): TelemetryItem {
  const harmless = Object.entries(headers).filter(([name]) => name.toLowerCase() !== 'authorization');
  const [page, route] = address?.split('#', 2) ?? [];
  const place = page && withoutPin(page.split('?', 1)[0]!);
  return {
    ...item,
    headers: Object.fromEntries(harmless),
    address: route === undefined ? place : `${place}#${loggablePath(route)}`,
  };
}

/** Runs at each token refresh too: a running client is replaced, or everything would be recorded twice. */
export function startUsageTelemetry(): void {
  const { appInsightsEnabled, appInsightsKey } = staticConfig.constants;
  if (!appInsightsEnabled || !appInsightsKey) return;
  session?.stop();
  session = globalThis.telemetryClient?.start({
    instrumentationKey: appInsightsKey,
    enableAutoRouteTracking: true,
    enableRequestHeaderTracking: true,
    enableResponseHeaderTracking: true,
    enableAjaxTracking: true,
    enableClickTracking: true,
    loggingLevelConsole: 2,
    loggingLevelTelemetry: 1,
    diagnosticLogInterval: 10_000,
    filter: withoutSecrets,
  });
  session?.trackPageView();
}
