import type { DiscoveryAnswer } from '../../src/phone/phone.ts';

/** The app itself may come from such an address, too, when a real phone opens it. */
const isLocal = (host: string): boolean => host.startsWith('192.168.') && host !== location.host;

/**
 * No browser reaches the home network that the demo home plays: requests for its hosts go to the demo home's server,
 * which answers for them under "/local/{host}/".
 */
export function joinLocalNetwork(): void {
  const originalFetch = window.fetch.bind(window);
  window.fetch = (input, init) => {
    const request = new Request(input, init);
    const { host, pathname, search } = new URL(request.url);
    if (!isLocal(host)) return originalFetch(input, init);
    return originalFetch(new Request(`${location.origin}/local/${host}${pathname}${search}`, request));
  };
}

/** Everybody on the network whom a search reaches, the printer too. */
async function findHosts(): Promise<string[]> {
  const answer = await fetch('/local/hosts');
  return answer.ok ? answer.json() : [];
}

export const serviceDiscovery = {
  async search(serviceType: string): Promise<DiscoveryAnswer[]> {
    const hosts = await findHosts();
    return hosts.map((host) => ({ ST: serviceType, LOCATION: `http://${host}:49000/desc.xml` }));
  },
};

/** The button on the unit that waits to be registered. */
export async function pressUnitButton(): Promise<void> {
  await fetch('/demo/pressUnitButton', { method: 'POST', body: '[]' });
}
