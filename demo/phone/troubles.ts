import type { Phone } from '../../src/phone/phone.ts';

export type ServiceName = keyof Phone;

export interface Troubles {
  /** Milliseconds; `Infinity` never answers. */
  slow: Partial<Record<ServiceName, number>>;
  /** What every call of the service fails with. */
  fail: Partial<Record<ServiceName, unknown>>;
  missing: ServiceName[];
}

export const troubles: Troubles = { slow: {}, fail: {}, missing: [] };

export const wait = (milliseconds = 0): Promise<void> =>
  new Promise((resolve) => {
    if (milliseconds !== Infinity) setTimeout(resolve, milliseconds);
  });

/** Services whose calls answer at once; they tell of their troubles in their own way. */
const immediate = new Set<ServiceName>(['device', 'espTouch', 'inAppBrowser', 'push']);

async function answerWithTrouble(name: ServiceName, call: () => unknown): Promise<unknown> {
  await wait(troubles.slow[name]);
  if (name in troubles.fail) throw troubles.fail[name];
  return call();
}

function withTroubles<S extends object>(name: ServiceName, service: S): S {
  return new Proxy(service, {
    get(target, member, receiver) {
      const value = Reflect.get(target, member, receiver);
      if (typeof value !== 'function') return value;
      return (...args: unknown[]) => answerWithTrouble(name, () => value.apply(target, args));
    },
  });
}

/** The phone as the app sees it: each service may be missing, slow or failing at the moment of its use. */
export function troubledPhone(services: Required<Phone>): Phone {
  const phone = {};
  for (const [name, service] of Object.entries(services) as [ServiceName, object][]) {
    const offered = immediate.has(name) ? service : withTroubles(name, service);
    Object.defineProperty(phone, name, {
      get: () => (troubles.missing.includes(name) ? undefined : offered),
      enumerable: true,
    });
  }
  return phone as Phone;
}
