/*
 * Checks how the kind of the central unit is told from its version and type, how the unit is found
 * among the cached devices, and how links are taken apart and built. The current unit and the
 * device cache are shared module state, so both are emptied after each test.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import type { Device } from '../../records/records.ts';
import { getFilePath, getIdFromLinkPath, makeUrl } from '../../text/linkHelpers.ts';
import { entityCache } from '../storage/entityCache.ts';
import * as currentShc from './currentShc.ts';
import { getShc, getShcConfig, getShcDeviceTarget } from './shcDeviceHelpers.ts';

vi.mock('../storage/localDatabase.ts');

const { SHC_TYPE, SHC_VERSIONS, SHC_QUOREL } = staticConfig.generalStatic;

afterEach(() => {
  currentShc.resetCurrentShc();
  void entityCache.devices.clear();
});

/**
 * Gathers the predicates by their prefix, so a newly exported `isShc…` function takes part without
 * being listed here.
 */
const kindTests = Object.entries(currentShc).filter(([name]) => name.startsWith('isShc'));

// Names are in alphabetical order, as the result is sorted before it is compared. Before a unit is
// set, no kind matches.
test.each([
  ['', '', []],
  [SHC_VERSIONS.CLASSIC21, SHC_TYPE.CLASSIC, ['isShcClassic', 'isShcClassic21']],
  [SHC_VERSIONS.CLASSIC30, SHC_TYPE.CLASSIC, ['isShcClassic', 'isShcClassic30']],
  [SHC_VERSIONS.QUOREL, SHC_TYPE.QUOREL, ['isShcQuorel', 'isShcQuorelOrVirtual']],
  [SHC_VERSIONS.VIRTUAL, SHC_TYPE.VIRTUAL, ['isShcQuorelOrVirtual', 'isShcVirtual']],
])('version "%s" of the kind "%s" is %s', (version, type, kinds) => {
  currentShc.setCurrentShc(version, type);
  const matching = kindTests.filter(([, isKind]) => (isKind as () => boolean)()).map(([name]) => name);
  expect(matching.toSorted()).toEqual(kinds);
});

test('the central unit is found as soon as it is cached, and gone with it', () => {
  const device = (id: string, type: string): Device => ({
    id,
    type,
    product: 'core.ORX',
    version: '1.0',
    config: { name: id },
  });
  // Asked while the cache is empty, so the later lookups also show that an earlier miss isn't
  // kept.
  expect([getShc(), getShcConfig()]).toEqual([undefined, undefined]);
  entityCache.devices.define('lamp', device('lamp', 'HLL'));
  expect(getShc()).toBeUndefined();
  entityCache.devices.define('unit', device('unit', SHC_QUOREL));
  expect(getShcDeviceTarget()).toBe('/device/unit');
  expect(getShcConfig()).toEqual({ name: 'unit' });
  // Not awaited: the unit has to be gone from the lookup at once.
  void entityCache.devices.undefine('unit');
  expect(getShc()).toBeUndefined();
});

test('links and addresses', () => {
  // Text without a slash is returned as it is, while a link that ends in a slash gives an empty
  // id, as does undefined.
  expect(['/device/ab', '/device/', 'ab', '', undefined].map(getIdFromLinkPath)).toEqual([
    'ab',
    '',
    'ab',
    '',
    '',
  ]);
  expect([makeUrl(['/a']), makeUrl(['/a', 'b', 'c'])]).toEqual(['/a', '/a/b/c']);
  expect(getFilePath(undefined, 'x.png')).toBe('');
  expect(getFilePath({ id: 'Lamp', version: '1.2' }, 'x.png')).toBe(
    `${staticConfig.paths.resourcesServerIp}/Lamp/1.2/${staticConfig.constants.tenant}/x.png`,
  );
});
