import { staticConfig } from '../config/staticConfig.ts';
import { isCameraDevice } from '../data/domain/deviceCategoryHelpers.ts';
import { getDeviceName } from '../data/domain/deviceHelpers.ts';
import { getIconForDevice } from '../data/domain/deviceMetadataHelpers.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { Device } from '../records/records.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { ChildPanelSelector } from '../ui/choices/childPanelSelector.tsx';
import { SelectionComponentStore } from '../ui/choices/selectionComponentStore.ts';
import { MainContentFrame, PageHeader } from '../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { SvgButton } from '../ui/svgButton.tsx';
import { ImageArchive } from './imageArchive.tsx';

const componentName = 'Camera Selection';
const { AllCamerasId } = staticConfig.generalStatic;

const getCameras = (): Device[] => entityCache.devices.filter(({ id }) => Boolean(isCameraDevice(id)));

function CameraPicker({ selected }: { selected: string }) {
  const group = coreLocalise('CameraTag');
  const getChildren = () => [
    ...getCameras().map((camera) => ({
      id: camera.id,
      label: getDeviceName(camera.id),
      icon: getIconForDevice(camera),
    })),
    { id: AllCamerasId, label: coreLocalise(AllCamerasId) },
  ];
  return (
    <ChildPanelSelector
      componentName={componentName}
      items={() => [{ id: group, label: group, children: getChildren() }]}
      selectedItem={group}
      selectedChildItem={selected}
      backPageTitle={coreLocalise('ChooseCamera')}
      sectionHeader={coreLocalise('SelectedCameras')}
      hideChildArrow
    />
  );
}

/** The pictures of all cameras, or of the one chosen here. */
export class ImageArchivePage extends StoreConnectedPage<object, { devices: Record<string, Device> }> {
  constructor(props: object) {
    super(props);
    this.connect(
      'devices',
      ({ devices }) => ({ devices }),
      // The store also tells of every state of every device.
      (next, current) => next.devices !== current.devices,
    );
  }

  #leave = () => {
    SelectionComponentStore.deleteComponent(componentName);
    this.goBack();
  };

  override render() {
    const cameras = getCameras();
    const chosen = SelectionComponentStore.getSelectedItem(componentName)?.selectedChildItem;
    // The choice outlives a visit, and perhaps the camera.
    const selected = cameras.find(({ id }) => id === chosen)?.id ?? AllCamerasId;
    return (
      <>
        <PageHeader title={selected === AllCamerasId ? coreLocalise('CameraTag') : getDeviceName(selected)}>
          <SvgButton icon="back" alt="SvgAlt_ButtonBack" onClick={this.#leave} />
        </PageHeader>
        <MainContentFrame>
          {cameras.length > 1 && <CameraPicker selected={selected} />}
          <ImageArchive key={selected} cameraId={selected} />
        </MainContentFrame>
      </>
    );
  }
}
