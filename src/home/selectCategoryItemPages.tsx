/*
 * Four pages on which the user picks what a category shows: devices, scenarios, a camera or a
 * report. They share a base class that names the category to the editing store and takes over that
 * store's state. Each page turns this state into check box items and hands the chosen ids back
 * through an action. The store then works out its state again, which is where the new ticks come
 * from; nothing is saved here.
 */
import type { ReactNode } from 'react';
import { getCustomNameOf, getNameOf } from '../data/domain/deviceHelpers.ts';
import { getLocationNameForDevice } from '../data/domain/deviceLocationHelpers.ts';
import { getIconForDevice } from '../data/domain/deviceMetadataHelpers.ts';
import { getScenarioDescriptionFromDTO } from '../data/domain/scenarioDtoHelpers.ts';
import { actions } from '../data/stores/actionSets.ts';
import type { Device } from '../records/records.ts';
import type { CheckBoxItem } from '../ui/choices/checkBoxPanel.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { CategoryItemSelectionPage } from './categoryItemSelectionPage.tsx';
import type { EditedCategory } from './updateCategoryStore.ts';

interface SelectionProps {
  params: { categoryId: string };
}

/** Also opened directly, by a link. */
abstract class SelectionPage extends StoreConnectedPage<SelectionProps, EditedCategory> {
  /**
   * Naming the category again on the way between pages is harmless: the store returns early if it
   * already edits this one, so unsaved choices survive. Another id drops them.
   */
  constructor(props: SelectionProps) {
    super(props);
    actions.editCategory(props.params.categoryId);
    this.connect('updateCategory', (state) => state);
  }
}

/**
 * The title is passed in because the pages name devices differently: the device page takes the
 * custom name, the camera and report pages do not.
 */
const deviceItem = (device: Device, title: string, checked: boolean): CheckBoxItem => ({
  id: device.id,
  title,
  description: getLocationNameForDevice(device.id),
  iconName: getIconForDevice(device),
  checked,
});

export class SelectCategoryDevicesPage extends SelectionPage {
  override render(): ReactNode {
    // Ticks are found by object, not by id, so both lists must hold the very same device objects.
    // On a change the ids are turned back into devices by filtering, which keeps the order of the
    // list whatever the order of ticking.
    const { devices, selectedDevices } = this.state;
    return (
      <CategoryItemSelectionPage
        titleTag="ChooseDeviceTag"
        itemsTag="SelectedDevicesDescTag"
        labelTag="AllDevicesTag"
        multipleSelection
        items={devices.map((device) =>
          deviceItem(device, getCustomNameOf(device), selectedDevices.includes(device)),
        )}
        onChange={(ids) => actions.updateDevicesOfCategory(devices.filter(({ id }) => ids.includes(id)))}
      />
    );
  }
}

export class SelectCategoryScenariosPage extends SelectionPage {
  override render(): ReactNode {
    const { scenarios, selectedScenarios } = this.state;
    return (
      <CategoryItemSelectionPage
        titleTag="ChooseScenariosTag"
        itemsTag="SelectedScenariosDescTag"
        labelTag="AllScenariosTag"
        multipleSelection
        items={scenarios.map((scenario) => ({
          id: scenario.id,
          title: scenario.name,
          description: getScenarioDescriptionFromDTO(scenario),
          checked: selectedScenarios.includes(scenario),
        }))}
        onChange={(ids) => actions.updateScenariosOfCategory(scenarios.filter(({ id }) => ids.includes(id)))}
      />
    );
  }
}

export class SelectCategoryCameraPage extends SelectionPage {
  override render(): ReactNode {
    // With nothing picked, id is undefined, and the store puts its marker for no camera in its
    // place. That differs from leaving the choice alone, which falls back to the stored camera.
    const { cameras, defaultCamera } = this.state;
    return (
      <CategoryItemSelectionPage
        titleTag="ChooseCameraTag"
        itemsTag="SelectedCameraDescTag"
        items={cameras.map((camera) => deviceItem(camera, getNameOf(camera), camera.id === defaultCamera))}
        onChange={([id]) => actions.updateDefaultCameraOfCategory(id)}
      />
    );
  }
}

export class SelectCategoryReportPage extends SelectionPage {
  override render(): ReactNode {
    // Taking the report away passes undefined, which the store keeps as an empty string and gives
    // back as undefined, so no row is checked.
    const { reports, selectedReport } = this.state;
    return (
      <CategoryItemSelectionPage
        titleTag="ChooseReportTag"
        itemsTag="SelectedDeviceReportDescTag"
        items={reports.map((device) => deviceItem(device, getNameOf(device), device.id === selectedReport))}
        onChange={([id]) => actions.updateReportOfCategory(id)}
      />
    );
  }
}
