/*
 * Turns the offered devices into checkbox items in the same order, checked by matching ids; chosen
 * devices that aren't offered get no item.
 */
import type { ScenarioDeviceModel } from '../../rules/model/scenarioModels.ts';
import type { CheckBoxItem } from '../../ui/choices/checkBoxPanel.tsx';

export const createCheckBoxItems = (
  offered: readonly ScenarioDeviceModel[],
  chosen: readonly ScenarioDeviceModel[],
): CheckBoxItem[] =>
  offered.map(({ id, label, locationName }) => ({
    id,
    title: label,
    description: locationName,
    checked: chosen.some((device) => device.id === id),
  }));
