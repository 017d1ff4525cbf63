/*
 * Supplies the lamps that the wizard offers and checks whether its answers are complete. Lamps get
 * their switching details written into the device model, and the converter uses the same step for
 * lamps from stored rules. The completeness check includes the overlap check for the two spans.
 */
import { filterDevicesByTypesList } from '../../data/domain/deviceHelpers.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { createScenarioDeviceModel } from '../../rules/model/scenarioModelBuilders.ts';
import type { ScenarioDeviceModel } from '../../rules/model/scenarioModels.ts';
import { byName } from '../../text/nameOrder.ts';
import { getLightDetails } from './lightDetails.ts';
import type { Timespan, VirtualResidentLight, VirtualResidentViewModel } from './virtualResidentViewModel.ts';

export const virtualResidentHelpers = {
  // A lamp without known switching details stays in the list, just without those fields.
  getLightDevices: (): VirtualResidentLight[] =>
    createScenarioDeviceModel(filterDevicesByTypesList(entityCache.devices.getAll(), { TCLightId: {} }))
      .toSorted(byName(({ label }) => label))
      .map(virtualResidentHelpers.addDeviceDetails),

  /** Into the model itself. */
  addDeviceDetails: (model: ScenarioDeviceModel): VirtualResidentLight =>
    Object.assign(model, getLightDetails(model)),

  /** Spans that only touch don't overlap, nor does one that is switched off. */
  checkOverlappingTimespans([morning, evening]: readonly [Timespan, Timespan]): boolean {
    // An empty span leaves its two bounds undefined here.
    const [[from, to], [start, end]] = [morning, evening].map((span) =>
      span.map(({ value }) => Number(value)),
    ) as [number[], number[]];
    if (from === undefined || to === undefined || start === undefined || end === undefined) return false;
    // Morning 6 to 9 and evening 9 to 12 give 9 < 9, so no overlap; with a morning until 10, both
    // comparisons hold.
    return from < end && start < to;
  },

  /** Whether the wizard has something left to ask. */
  isIncomplete: ({
    areDatesOver,
    lights,
    morningTimespan: morning,
    eveningTimespan: evening,
  }: VirtualResidentViewModel): boolean =>
    areDatesOver ||
    lights.length === 0 ||
    (morning.length === 0 && evening.length === 0) ||
    virtualResidentHelpers.checkOverlappingTimespans([morning, evening]),
};
