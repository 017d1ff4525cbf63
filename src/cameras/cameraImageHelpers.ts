import { getDeviceByCapabilityId } from '../data/domain/deviceHelpers.ts';
import { actions } from '../data/stores/actionSets.ts';
import { createSnapshotFromCameraRequest } from '../data/transport/actionRecords.ts';
import { takeSnapshotFromCamera } from '../data/transport/homeOperations.ts';

/** Takes a picture; resolves with it once the back end reports that it is there. */
export async function captureImage(capabilityId: string): Promise<unknown> {
  const camera = getDeviceByCapabilityId(capabilityId);
  const answer = await takeSnapshotFromCamera(
    createSnapshotFromCameraRequest(capabilityId, camera?.product ?? ''),
  );
  if (answer?.properties?.errorCode) throw answer;
  return new Promise((resolve) => actions.addCapturedImagesToQueue(capabilityId, resolve));
}
