import { entityCache } from '../storage/entityCache.ts';

/** For tests: the home stands there, and its unit's clock is so many minutes ahead of UTC now, if it has told. */
export function standIn(timeZone: string, utcOffset: number | undefined): void {
  entityCache.utcOffset.set(utcOffset);
  entityCache.devices.define('unit', {
    id: 'unit',
    product: 'Demo.ORX',
    type: 'SHCQuorel',
    version: '1.0',
    config: { timeZone },
  });
}
