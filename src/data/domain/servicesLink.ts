import { isShcQuorelOrVirtual } from './currentShc.ts';

/** Where the list of services is. */
export const getSmartCodesServicesLink = (): string =>
  isShcQuorelOrVirtual() ? '/smartCodeServices' : '/servicesOverview';
