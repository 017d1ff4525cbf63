/*
 * Checks how pictures are ordered from cameras, handed to whoever waits for them, and shown by the
 * home screen, the device page and the viewer. The tests drive real stores through the shared
 * actions; only the back end's answers and the time are made up. A picture takes two steps: the
 * request is answered, and `report` tells of the picture, in either order. The stores live as long
 * as the file, so they are emptied before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { generalStatic } from '../config/generalStatic.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions, socketActions } from '../data/stores/actionSets.ts';
import { registerStore } from '../data/stores/storeRegistry.ts';
import { getThumbnailById } from '../data/transport/dataOperations.ts';
import { takeSnapshotFromCamera } from '../data/transport/homeOperations.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { captureImage } from './cameraImageHelpers.ts';
import type { CameraImagesStore } from './cameraImagesStore.ts';
import { CapturedImagesStore } from './capturedImagesStore.ts';
import { DeviceControlImagesStore } from './deviceControlImagesStore.ts';
import { HomeScreenImagesStore } from './homeScreenImagesStore.ts';
import { ImageViewerStore } from './imageViewerStore.ts';

// Vitest lifts these calls above the imports, so the stores already load the mocked modules. With
// `spy`, functions stay real and their calls are recorded, until a test or `beforeEach` gives them
// another answer.
vi.mock('../data/storage/localDatabase.ts');
vi.mock('../data/transport/homeOperations.ts', { spy: true });
vi.mock('../data/transport/dataOperations.ts', { spy: true });

const captured = new CapturedImagesStore();
const onPage = new DeviceControlImagesStore();
const onHome = new HomeScreenImagesStore();
const viewer = new ImageViewerStore();
registerStore('shc', { state: {} } as never);
registerStore('homeScreenImages', onHome);
registerStore('deviceControlImages', onPage);

const cameras = ['door', 'garden', 'yard', 'cellar', 'roof', 'gate'];
/**
 * Plays the camera's message. Without an `imageId` it tells of a picture but not of which, and
 * whoever waits gets the id 0.
 */
const report = (capabilityId: string, imageId?: string) =>
  actions.newImageCaptured({
    capabilityId,
    data: { properties: { imageId }, timestamp: '2026-05-01T10:00:00Z' },
  });
const idsOf = ({ state }: CameraImagesStore) => state.capturedImages.map(({ imageId }) => imageId);
/**
 * Lets pending promises run, such as the fetching of a thumbnail, without moving the time on.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

// Set once for the file: the time runs on from test to test, and the timeouts and waiting periods
// pass only when a test advances it.
vi.useFakeTimers();

beforeEach(() => {
  for (const name of cameras) {
    entityCache.devices.define(name, {
      id: name,
      product: 'DemoCamera.ORX',
      type: 'Camera',
      version: '1.0',
      config: { name },
      capabilities: [`/capability/${name}`],
    });
  }
  // The reset also drops recorded calls and unused one-time answers, so each test counts its
  // requests from zero.
  vi.mocked(takeSnapshotFromCamera).mockReset().mockResolvedValue({});
  // The picture's data is its own id, so that a thumbnail shows which picture it was made from:
  // 'gate 1' becomes 'data:image/jpeg;base64,gate 1'.
  vi.mocked(getThumbnailById)
    .mockReset()
    .mockImplementation(async (id) => ({
      metadata: { cameraId: 'door' },
      mediumThumbnail: id,
      largeThumbnail: id,
    }));
  for (const store of [captured, onPage, onHome, viewer]) store.reset();
});

test('a picture reaches whoever asked first, also when it is there before the answer', async () => {
  // This request is never answered, so the first call can only resolve by the report itself.
  vi.mocked(takeSnapshotFromCamera).mockReturnValueOnce(new Promise(() => {}));
  const [first, second] = [captureImage('door'), captureImage('door')];
  // A report for another camera must pass both by. The two that follow are dealt out in the order
  // of asking, one to each.
  report('garden', 'other');
  report('door', 'one');
  report('door');
  await expect(first).resolves.toMatchObject({ imageId: 'one', capabilityId: 'door' });
  await expect(second).resolves.toMatchObject({ imageId: 0 });
  expect(captured.queue).toEqual([]);
});

test.each([
  [
    'is refused',
    () => vi.mocked(takeSnapshotFromCamera).mockResolvedValueOnce({ properties: { errorCode: 7 } }),
  ],
  ['fails', () => vi.mocked(takeSnapshotFromCamera).mockRejectedValueOnce({ errorcode: 1 })],
  ['is never reported', () => {}],
])('a picture that %s does not take the next one', async (_what, fault) => {
  fault();
  // The expectation is attached before the time moves, so that the rejection finds a handler
  // whenever it comes. Only the case without a report needs the whole timeout.
  const lost = expect(captureImage('door')).rejects.toBeDefined();
  await vi.advanceTimersByTimeAsync(generalStatic.LONG_TIMEOUT);
  await lost;
  const next = captureImage('door');
  // Had the lost request stayed in the queue, it would take this picture, and `next` would wait in
  // vain.
  report('door', 'next');
  await expect(next).resolves.toMatchObject({ imageId: 'next' });
});

test('without a camera nothing is sent', async () => {
  await expect(captureImage('nobody')).rejects.toThrow('nobody');
  expect(takeSnapshotFromCamera).not.toHaveBeenCalled();
});

test('the home screen keeps the latest picture of each camera and asks each at most every 30 seconds', async () => {
  for (const camera of cameras) {
    actions.captureHomescreenImage(camera);
    report(camera, `${camera} 1`);
    await settle();
  }
  expect(idsOf(onHome)).toEqual(['gate 1', 'roof 1', 'cellar 1', 'yard 1', 'garden 1', 'door 1']);
  expect(onHome.state.capturedImages[0]).toMatchObject({
    thumbnail: 'data:image/jpeg;base64,gate 1',
  });

  // No time has passed since 'yard 1', so the count stays at six. One millisecond beyond 30
  // seconds the camera is asked again, and its new picture moves to the front in place of the old
  // one.
  actions.captureHomescreenImage('yard');
  expect(takeSnapshotFromCamera).toHaveBeenCalledTimes(cameras.length);
  vi.advanceTimersByTime(30_001);
  actions.captureHomescreenImage('yard');
  report('yard', 'yard 2');
  await settle();
  expect(idsOf(onHome)).toEqual(['yard 2', 'gate 1', 'roof 1', 'cellar 1', 'garden 1', 'door 1']);
});

test.each([
  ['is refused', () => vi.mocked(takeSnapshotFromCamera).mockRejectedValueOnce({ errorcode: 1 })],
  ['never comes', () => {}],
])('a picture that %s is told as missing, and the next look takes another at once', async (_what, fault) => {
  fault();
  actions.captureHomescreenImage('door');
  // A failure arrives later than the call, so nothing is missing yet. Asking again takes the
  // camera off the list at once, before any picture is there.
  expect(onHome.state.failed).toEqual([]);
  await vi.advanceTimersByTimeAsync(generalStatic.LONG_TIMEOUT);
  expect(onHome.state.failed).toEqual(['door']);
  actions.captureHomescreenImage('door');
  expect(onHome.state.failed).toEqual([]);
  report('door', 'one');
  await settle();
  expect(idsOf(onHome)).toEqual(['one']);
});

test('a picture that was told of while nobody listened holds up the next look for ten seconds at most', async () => {
  actions.captureDeviceControlImage('door');
  await vi.advanceTimersByTimeAsync(9000);
  actions.captureDeviceControlImage('door');
  expect(takeSnapshotFromCamera).toHaveBeenCalledTimes(1);
  await vi.advanceTimersByTimeAsync(2000);
  actions.captureDeviceControlImage('door');
  expect(takeSnapshotFromCamera).toHaveBeenCalledTimes(2);
  // After missed events a report may have been lost, so the next look asks again without waiting
  // out the ten seconds.
  socketActions.eventsMissed();
  actions.captureDeviceControlImage('door');
  expect(takeSnapshotFromCamera).toHaveBeenCalledTimes(3);
  // With the 11 seconds already gone, this reaches the timeout of the first look. Its failure must
  // not mark the camera as missing while a later look still waits.
  await vi.advanceTimersByTimeAsync(generalStatic.LONG_TIMEOUT - 11_000);
  expect(onPage.state.failed).toEqual([]);
  report('door', 'one');
  await settle();
  expect(idsOf(onPage)).toEqual(['one']);
});

test('whoever comes back from the viewer sees the picture that was taken there', async () => {
  actions.captureDeviceControlImage('door');
  report('door', 'old');
  await settle();
  actions.captureViewerImage('door');
  report('door', 'new');
  await settle();
  // The viewer's picture replaces the old one on the page, but doesn't put a camera on the home
  // screen that never had one there.
  expect([idsOf(onPage), idsOf(onHome)]).toEqual([['new'], []]);
});

test('cameras go on after the phone put its clock back', () => {
  actions.captureHomescreenImage('door');
  // The last request now seems to lie an hour ahead. Its age is negative, which must not count as
  // less than 30 seconds.
  vi.setSystemTime(Date.now() - 3_600_000);
  actions.captureHomescreenImage('door');
  expect(takeSnapshotFromCamera).toHaveBeenCalledTimes(2);
});

test('a picture asked for before the sign-out does not reach the next account', async () => {
  actions.captureDeviceControlImage('door');
  actions.captureViewerImage('garden');
  report('door', 'private');
  report('garden', 'private');
  // The reset falls between the report and the end of the pending work, so what arrives during
  // `settle` belongs to the former account and has to be dropped.
  onPage.reset();
  viewer.reset();
  await settle();
  expect(idsOf(onPage)).toEqual([]);
  expect(viewer.state.capturedImage).toBeUndefined();
});

test('a deleted picture is gone from every list, and its camera may take another', async () => {
  actions.captureDeviceControlImage('door');
  report('door', 'one');
  await settle();
  expect(idsOf(onPage)).toEqual(['one']);
  actions.deleteImage(0, 'one');
  expect(idsOf(onPage)).toEqual([]);
  // No time has passed since the first request, so it is the deletion that lets the camera be
  // asked again.
  actions.captureDeviceControlImage('door');
  expect(takeSnapshotFromCamera).toHaveBeenCalledTimes(2);
});

test('the viewer goes on with the next picture, after the last with the one before, and ends without any', () => {
  const goTo = vi.spyOn(NavigationHistoryCache, 'goTo').mockReturnValue();
  const goBack = vi.spyOn(NavigationHistoryCache, 'goBack').mockReturnValue();
  actions.redirectImageToFullScreenMode('b', ['a', 'b', 'c'], false, true, true);
  expect(goTo).toHaveBeenCalledWith('/imageViewer');
  const shown = () => viewer.state.fullScreenImagesInfos;

  // The first argument is the place in the list. With 'b' gone, 'c' moves up to place 1 and is
  // shown; after 'c' nothing follows, so 'a' is.
  actions.deleteImage(1, 'b');
  expect(shown()).toMatchObject({ selectedImageId: 'c', imageIdList: ['a', 'c'] });
  actions.deleteImage(1, 'c');
  expect(shown()).toMatchObject({ selectedImageId: 'a', imageIdList: ['a'] });
  expect(goBack).not.toHaveBeenCalled();
  // Cleared first, so that the status checked at the end can only come from deleting 'a'.
  actions.resetImageDeletedStatus();
  actions.deleteImage(0, 'a');
  expect(goBack).toHaveBeenCalledOnce();
  expect(viewer.state.isImageDeleted).toBe(true);
});

test('a refresh that fails clears what an earlier one brought', async () => {
  actions.captureViewerImage('door');
  report('door', 'new');
  await settle();
  expect(viewer.state.capturedImage?.imageId).toBe('new');
  const told = vi.fn();
  // Subscribed after the first picture, so it hears only what the refused refresh changes.
  viewer.subscribe(told);
  vi.mocked(takeSnapshotFromCamera).mockResolvedValueOnce({ properties: { errorCode: 7 } });
  actions.captureViewerImage('door');
  await settle();
  expect(told).toHaveBeenCalledWith({ capturedImage: undefined });
});
