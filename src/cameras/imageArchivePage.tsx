/*
 * Shows the picture archive of all cameras or of one chosen in a picker. The choice is kept in
 * SelectionComponentStore and not in React state, so the page reads it at each render and checks
 * it against the cameras that exist now. The result drives the title, the picker and the archive
 * alike.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { isCameraDevice } from '../data/domain/deviceCategoryHelpers.ts';
import { getDeviceName } from '../data/domain/deviceHelpers.ts';
import { getIconForDevice } from '../data/domain/deviceMetadataHelpers.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import type { Device } from '../records/records.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { ChildPanelSelector } from '../ui/choices/childPanelSelector.tsx';
import { SelectionComponentStore } from '../ui/choices/selectionComponentStore.ts';
import { Header } from '../ui/pages/header.tsx';
import { MainContentFrame } from '../ui/pages/pageElements.tsx';
import { ImageArchive } from './imageArchive.tsx';

/**
 * The picker, the page and leave must use the same name, or the choice is neither found nor
 * cleared.
 */
const componentName = 'Camera Selection';
const { AllCamerasId } = staticConfig.generalStatic;

const getCameras = (): Device[] => entityCache.devices.filter(({ id }) => Boolean(isCameraDevice(id)));

/**
 * One group holds all cameras plus the entry for all of them. The group's label is also its id,
 * which is why selectedItem gets the label.
 */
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

/**
 * Forgets the choice before going back, so the next visit starts with all cameras.
 */
function leave(): void {
  SelectionComponentStore.deleteComponent(componentName);
  NavigationHistoryCache.goBack();
}

/** The pictures of all cameras, or of the one chosen here. */
export function ImageArchivePage() {
  const cameras = getCameras();
  // Undefined before the first choice; the lookup below then finds no camera and falls back to
  // AllCamerasId.
  const chosen = SelectionComponentStore.getSelectedItem(componentName)?.selectedChildItem;
  // The choice outlives a visit, and perhaps the camera.
  const selected = cameras.find(({ id }) => id === chosen)?.id ?? AllCamerasId;
  // The picker needs at least two cameras to be of use. The key mounts a new archive when the
  // choice changes, so pages loaded for one camera are not continued with those of another.
  return (
    <>
      <Header
        localisedTitle={selected === AllCamerasId ? coreLocalise('CameraTag') : getDeviceName(selected)}
        onClick={leave}
      />
      <MainContentFrame>
        {cameras.length > 1 && <CameraPicker selected={selected} />}
        <ImageArchive key={selected} cameraId={selected} />
      </MainContentFrame>
    </>
  );
}
