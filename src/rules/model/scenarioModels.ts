import type { TypeCategoryFilter } from '../../records/scenarioTemplate.ts';

/** A capability as an interaction keeps it: of all kinds of devices that offer it alike. */
export interface CapabilityModel {
  name?: string;
  /** The capability class. */
  nameId: string;
  description?: string;
  stateName?: string;
  capabilityType?: string;
  deviceUid: string[];
  action?: string;
  eventType?: string;
  stateSuffix?: string[];
  /** Kinds of devices, one of which a room climate control must group. */
  vrccRequiredDevices?: string[];
  /** Set for ready-made rules: only devices used in this way count. */
  filterTypeCategory?: TypeCategoryFilter;
}

/** A device as an interaction keeps it. */
export interface ScenarioDeviceModel {
  id: string;
  label: string;
  deviceUid: string;
  locationName?: string;
}
