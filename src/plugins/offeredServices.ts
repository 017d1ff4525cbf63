/*
 * Holds back paid storage extensions from a list of products for as long as the home has no energy
 * device.
 */
import { cloneDeep } from 'es-toolkit';
import { staticConfig } from '../config/staticConfig.ts';
import { getDevicesByTypes } from '../data/domain/deviceOperations.ts';
import type { Product } from '../records/records.ts';
import { isFreeProduct } from './productHelpers.ts';

const { deviceType, PRODUCT_TYPE } = staticConfig.generalStatic;

/**
 * `INVERTERS` is itself a list of types, hence the spread.
 */
const energyDeviceTypes = [
  deviceType.Merivane,
  deviceType.Tessaril,
  deviceType.TessarilSolarTwoWayMeter,
  deviceType.TessarilSolarGenerationMeter,
  deviceType.Orbelix,
  deviceType.StorageBasic,
  deviceType.Kestravo,
  deviceType.LeakageDetector,
  deviceType.StorageClassic,
  deviceType.StorageExtended,
  ...deviceType.INVERTERS,
];

/** Without an energy device there is nothing to extend the storage of; a free extension stays on offer. */
export function filterServices(products: readonly Product[]): Product[] {
  // Looked up at each call, since devices come and go.
  const hasEnergyDevice = getDevicesByTypes(energyDeviceTypes).length > 0;
  // `filter` alone would hand out the very objects that were passed in.
  return cloneDeep(
    products.filter(
      (product) =>
        hasEnergyDevice || product.type !== PRODUCT_TYPE.DATA_STORAGE_EXTENSION || isFreeProduct(product),
    ),
  );
}
