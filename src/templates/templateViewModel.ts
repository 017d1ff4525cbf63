import type { ScenarioMetadata } from '../rules/model/scenario.ts';

/**
 * The answers given in a wizard. Only plain fields of its own are copied and compared, so a view model has no private
 * ones.
 */
export interface TemplateViewModel {
  readonly templateId: string;
  /** Of the stored scenario that it was read from. */
  scenarioId?: string;
  /** Where the wizard was started. An empty value keeps the old one. */
  categoryId: string;
  /** The slide of the category's carousel; -1 when the wizard was started elsewhere. */
  position: number;
  isInEditMode: boolean;
  /** The stored scenario names devices that the phone doesn't know yet: a save would leave them out. */
  hasUnreadDevices?: boolean;
  metadata: ScenarioMetadata;
  /** Something is missing or doesn't fit together. */
  isInvalid(): boolean;
  /** The stored rule cannot work any more, but the next save mends it. */
  isBroken?(): boolean;
  /** Somebody has added devices since the answers were read. */
  takeNewDevices?(): void;
  /** Whether the shared page of this kind, a `VIEW_TYPE`, shows the room. */
  showLocationControl?(viewType: string): boolean;
  getLocationName?(): string;
  /** Takes back the location of the controller's `getDevicesObject`, with the device that the user chose. */
  setSelectedLocations?(location: any): void;
}
