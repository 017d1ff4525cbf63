/*
 * These tests draw the camera pages in a real browser, with the real stores between the page and a
 * spied transport layer. A test sets what the transport answers, starts a store action or a click,
 * and then polls the document until the answer has come through store and component. Stores,
 * device cache and history are shared by the whole module, so the setup before each test puts them
 * back to a known state. Pictures are told apart by an id at the end of their source.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions } from '../data/stores/actionSets.ts';
import { getStore, resetStores } from '../data/stores/storeRegistry.ts';
import {
  deleteImageById,
  getAllImageMetaData,
  getRawImageById,
  getThumbnailById,
  getThumbnails,
} from '../data/transport/dataOperations.ts';
import { takeSnapshotFromCamera } from '../data/transport/homeOperations.ts';
import { clearDrawing, draw, drawPage } from '../gallery/draw.tsx';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import type { Device } from '../records/records.ts';
import { storeRegistration } from '../shell/storeRegistration.ts';
import { platformAdapter } from '../signIn/platformAdapter.ts';
import { languageService } from '../text/languageService.ts';
import { SelectionComponentStore } from '../ui/choices/selectionComponentStore.ts';
import { CameraThumbnailStrip } from './cameraThumbnailStrip.tsx';
import { CategoryCameraCarousel } from './categoryCameraCarousel.tsx';
import { ImageArchive } from './imageArchive.tsx';
import { ImageArchivePage } from './imageArchivePage.tsx';
import { ImageViewerPage } from './imageViewerPage.tsx';

// With spy the modules keep their real functions and only record the calls. A function that a test
// relies on therefore needs an answer, from beforeEach or from the test itself, or the real one
// runs.
vi.mock('../data/transport/homeOperations.ts', { spy: true });
vi.mock('../data/transport/dataOperations.ts', { spy: true });

// Runs once for the module; between the tests the stores are only reset.
storeRegistration();

/**
 * A camera goes by two ids: the device is "door", its capability "door eye". Pages are given the
 * first, while orders, reports and picture requests use the second.
 */
const cameras = ['door', 'garden'].map((id): Device => ({
  id,
  product: 'DemoCamera.ORX',
  type: 'Camera',
  version: '1.0',
  config: { name: id },
  capabilities: [`/capability/${id} eye`],
}));
/**
 * Serves for every picture. Where a test must know which one it sees, "#" and an id are added.
 */
const pixel = 'R0lGODlhAQABAAAAACw=';
/**
 * Plays the home's word that a picture was taken. CapturedImagesStore hands it to the first waiter
 * for that capability and drops it when nobody waits, so a report must come after the order.
 */
const report = (id: string, imageId: string) =>
  actions.newImageCaptured({
    capabilityId: `${id} eye`,
    data: { properties: { imageId }, timestamp: '2026-05-01T10:00:00Z' },
  });
const raw = (id: string) => ({
  raw: `${pixel}#${id}`,
  timestamp: '2026-05-01T10:00:00Z',
  metadata: { cameraId: 'door eye', description: '' },
});
/**
 * Gives "old" for a source ending in "#old", and undefined while no picture is drawn, which lets a
 * test poll it during loading.
 */
const shownPicture = () => document.querySelector<HTMLImageElement>('.viewer_slides img')?.src.split('#')[1];
const button = (name: string) => page.getByRole('button', { name, exact: true });

// mockReset also removes calls and unused one-time answers of the test before, so each count
// starts at zero. The two archive requests are not set here: tests that draw the archive give
// their own answers.
beforeEach(() => {
  languageService.setLanguage('en');
  resetStores();
  for (const camera of cameras) entityCache.devices.define(camera.id, camera);
  void entityCache.capabilityConfigs.set(
    cameras.map(({ id }) => ({
      id,
      capabilityId: `${id} eye`,
      device: `/device/${id}`,
      type: 'CameraActuator',
      config: {},
    })),
  );
  // An empty answer means that the order was accepted. The picture itself comes only with a later
  // report.
  vi.mocked(takeSnapshotFromCamera).mockReset().mockResolvedValue({});
  vi.mocked(getRawImageById)
    .mockReset()
    .mockImplementation(async (id) => raw(id));
  vi.mocked(getThumbnailById)
    .mockReset()
    .mockResolvedValue({ metadata: { cameraId: 'door eye' }, mediumThumbnail: pixel });
  vi.mocked(deleteImageById).mockReset().mockResolvedValue('');
  NavigationHistoryCache.goTo('/archive');
});
afterEach(clearDrawing);

// Opened with true and false the viewer offers Refresh here; the deletion tests pass false and
// true.
test('a refreshed picture takes the place of the old one, which comes back when there is no new one', async () => {
  actions.redirectImageToFullScreenMode('old', ['old', 'other'], true, false);
  draw(<ImageViewerPage />);
  await expect.poll(shownPicture).toBe('old');
  await expect.element(page.getByRole('heading', { name: 'door May 1, 2026 10:00' })).toBeVisible();

  // Holds for one order only, so the second click on Refresh gets the accepting answer again.
  vi.mocked(takeSnapshotFromCamera).mockResolvedValueOnce({ properties: { errorCode: 7 } });
  await button('Refresh').click();
  // The first call opened the viewer, the second brings the old picture back. Waiting for it
  // matters, because "old" was already on the screen before the click and would prove nothing
  // alone.
  await expect.poll(() => getRawImageById).toHaveBeenCalledTimes(2);
  await expect.poll(shownPicture).toBe('old');
  await expect.element(page.getByText(/did not take a new picture/)).toBeVisible();
  await button('OK').click();

  await button('Refresh').click();
  // Not polled: the old picture has to be gone as soon as the click is done, before any report.
  expect(shownPicture()).toBeUndefined();
  report('door', 'new');
  await expect.poll(shownPicture).toBe('new');
});

test('one deletion takes one picture, and a late one finds its own slide', async () => {
  // Holds back the answer for "b" until the deletion of "a" has changed the list.
  const late = Promise.withResolvers<ReturnType<typeof raw>>();
  vi.mocked(getRawImageById).mockImplementation((id) =>
    id === 'b' ? late.promise : Promise.resolve(raw(id)),
  );
  actions.redirectImageToFullScreenMode('a', ['a', 'b', 'c'], false, true);
  draw(<ImageViewerPage />);
  await button('Delete').click();
  // Both clicks happen in one turn on the same element, as in a quick double tap. Clicks through
  // the locator would each be awaited and leave time for a redraw.
  const ok = button('OK').element() as HTMLElement;
  ok.click();
  ok.click();
  await expect.poll(() => getRawImageById).toHaveBeenCalledWith('b');
  expect(deleteImageById).toHaveBeenCalledOnce();
  expect(getStore('imageViewer').state.fullScreenImagesInfos!.imageIdList).toEqual(['b', 'c']);
  // "b" began at index 1 and is at index 0 when its picture arrives, so the picture must be
  // matched by id and not by its former place.
  late.resolve(raw('b'));
  await expect.poll(shownPicture).toBe('b');
});

test('a picture is loaded once, and again only after a long way off', async () => {
  const ids = 'abcdefgh'.split('');
  const asked = () => vi.mocked(getRawImageById).mock.calls.map(([id]) => id);
  actions.redirectImageToFullScreenMode('a', ids, false, true);
  draw(<ImageViewerPage />);
  // A slide is as wide as the track: for "c", index 2, a track of 400 pixels is scrolled to 800.
  // The poll keeps the next swipe from starting before this picture is there.
  const swipeTo = async (id: string) => {
    const track = document.querySelector('.carousel_track')!;
    track.scrollLeft = ids.indexOf(id) * track.clientWidth;
    await expect.poll(shownPicture).toBe(id);
  };
  for (const id of ids) await swipeTo(id);
  expect(asked()).toEqual(ids);
  for (const id of ids.toReversed()) await swipeTo(id);
  // On the way back "h" to "c" are shown without a new request; only "b" and "a", the farthest
  // from "h", have been dropped and are asked for again.
  expect(asked()).toEqual([...ids, 'b', 'a']);
});

test('a refused deletion is told where it was asked for, until the next try', async () => {
  vi.mocked(deleteImageById).mockRejectedValueOnce({ errorcode: staticConfig.errorCodes.accessNotAllowed });
  actions.redirectImageToFullScreenMode('a', ['a'], false, true);
  draw(<ImageViewerPage />);
  await expect.poll(shownPicture).toBe('a');
  await button('Delete').click();
  await button('OK').click();
  // Looked for inside the dialog, since the refusal must appear there and not somewhere on the
  // page behind it.
  const notice = page.getByRole('dialog').getByText('That did not work. Please try again.');
  await expect.element(notice).toBeVisible();
  await button('Cancel').click();
  await button('Delete').click();
  // The dialog has to be open first, or the missing notice would prove nothing.
  await expect.element(button('OK')).toBeVisible();
  await expect.element(notice).not.toBeInTheDocument();
});

test('the archive loads page by page, groups by day, and is there again after a look at a picture', async () => {
  // Three pictures of today and fourteen of one earlier day give the two sections expected below.
  const all = Array.from({ length: 17 }, (_, index) => ({
    id: String(index),
    timestamp: index < 3 ? new Date().toISOString() : '2026-05-01T10:00:00Z',
    metadata: { cameraId: 'door eye' },
    mediumThumbnail: pixel,
  }));
  vi.mocked(getAllImageMetaData).mockReset().mockResolvedValue(all);
  vi.mocked(getThumbnails)
    .mockReset()
    // A picture taken meanwhile has moved the second page on by one.
    .mockImplementation(async (_camera, number = 1) => {
      // Page one holds 0 to 14 and page two 14 to 16. These are 18 entries for 17 pictures, so the
      // archive must leave out the repeated 14.
      if (number === 1) return all.slice(0, 15);
      // The call is recorded before this runs, so the scrolling starts while the second page is
      // still on its way. None of these events may ask for a page again.
      if (vi.mocked(getThumbnails).mock.calls.length === 2) void scrollUntilDrawn();
      return all.slice(14);
    });
  const pictures = () => document.querySelectorAll('.gallery_picture').length;
  // As the way back to a former place does.
  const scrollUntilDrawn = async () => {
    // Awaiting a settled promise yields only to other microtasks, so the scroll events fall
    // between the steps of loading, before the browser can paint.
    for (let turn = 0; turn < 50; turn++) {
      await Promise.resolve();
      window.dispatchEvent(new Event('scroll'));
    }
  };

  draw(<ImageArchive cameraId="door" />);
  await expect.element(page.getByRole('heading', { name: 'Today' })).toBeVisible();
  expect(document.querySelectorAll('section')).toHaveLength(2);
  document.querySelector('.gallery_picture:last-child')!.scrollIntoView();
  await expect.poll(pictures).toBe(17);
  expect(getThumbnails).toHaveBeenLastCalledWith('door eye', 2, 15, 'medium');
  expect(getThumbnails).toHaveBeenCalledTimes(2);

  const lookAt = (id: string) => {
    actions.redirectImageToFullScreenMode(id, ['0', '1'], false, true);
    clearDrawing();
  };
  lookAt('0');
  draw(<ImageArchive cameraId="door" />);
  // Read at once, without polling: the pictures must be there with the first drawing, and the next
  // line shows that the list was not requested again.
  expect(pictures()).toBe(17);
  expect(getAllImageMetaData).toHaveBeenCalledOnce();

  // Another camera's archive, and one that has lost a picture, begin anew.
  lookAt('0');
  draw(<ImageArchive />);
  await expect.poll(() => getAllImageMetaData).toHaveBeenLastCalledWith(undefined);
  // The archive must be filled before it is left, so that there is something kept which the
  // deletion can make outdated.
  await expect.poll(pictures).toBeGreaterThan(0);
  lookAt('0');
  actions.deleteImage(0, '0');
  draw(<ImageArchive />);
  // One request for the door, one for all cameras, and one after the deletion.
  await expect.poll(() => getAllImageMetaData).toHaveBeenCalledTimes(3);
});

test('pictures that do not come are told as missing, and those of the archive can be asked for again', async () => {
  vi.mocked(getRawImageById).mockRejectedValueOnce({ errorcode: 1 });
  actions.redirectImageToFullScreenMode('a', ['a'], false, true);
  draw(<ImageViewerPage />);
  await expect.element(page.getByText('There is no picture')).toBeVisible();
  // Later calls would succeed, so the single call shows that the viewer does not repeat a failed
  // request by itself.
  expect(getRawImageById).toHaveBeenCalledOnce();
  clearDrawing();

  NavigationHistoryCache.goTo('/archive');
  const picture = { id: '0', timestamp: '2026-05-01T10:00:00Z', mediumThumbnail: pixel };
  vi.mocked(getAllImageMetaData)
    .mockReset()
    .mockResolvedValue([picture, { id: '1' }]);
  // The first page request fails and the one after "Try again" succeeds.
  vi.mocked(getThumbnails).mockReset().mockRejectedValueOnce({ errorcode: 1 }).mockResolvedValue([picture]);
  draw(<ImageArchive />);
  await expect.element(page.getByText('The pictures could not be loaded')).toBeVisible();
  await button('Try again').click();
  await expect.poll(() => document.querySelectorAll('.gallery_picture')).toHaveLength(1);
  await expect.element(button('Try again')).not.toBeInTheDocument();
  clearDrawing();

  // The strip asks just once, when it is mounted, so one refusal is enough to bring it to its
  // failed state.
  vi.mocked(getThumbnails).mockRejectedValueOnce({ errorcode: 1 });
  draw(<CameraThumbnailStrip deviceId="door" />);
  await expect.element(page.getByText('The pictures could not be loaded')).toBeVisible();
});

test('a picture that the phone may not store is told as not saved', async () => {
  // The picture itself loads; only handing it to the phone is refused.
  vi.spyOn(platformAdapter, 'downloadBase64EncodedFile').mockRejectedValue({ hasPermission: false });
  actions.redirectImageToFullScreenMode('a', ['a'], true, true);
  draw(<ImageViewerPage />);
  await expect.poll(shownPicture).toBe('a');
  await button('Share').first().click();
  await expect.element(page.getByText('The picture could not be saved')).toBeVisible();
});

test('an archive that could not be loaded without network is there after it', async () => {
  vi.mocked(getAllImageMetaData).mockReset().mockRejectedValueOnce({ errorcode: 1 }).mockResolvedValue([]);
  vi.mocked(getThumbnails).mockReset().mockResolvedValue([]);
  const rest = drawPage(<ImageArchive />);
  await expect.poll(() => getAllImageMetaData).toHaveBeenCalledOnce();
  // The function from drawPage sends the page to rest with true and wakes it with false.
  rest(true);
  rest(false);
  await expect.element(page.getByText('No data')).toBeVisible();
  rest(true);
  rest(false);
  // The failed request and the one after the first rest make two. The second rest follows a
  // successful load and adds none, even though the archive is empty.
  expect(getAllImageMetaData).toHaveBeenCalledTimes(2);
});

test('after a rest the archive begins with what was photographed meanwhile', async () => {
  const all = ['3', '2', '1'].map((id) => ({
    id,
    timestamp: '2026-05-01T10:00:00Z',
    metadata: { cameraId: 'door eye' },
    mediumThumbnail: `${pixel}#${id}`,
  }));
  vi.mocked(getAllImageMetaData).mockReset().mockResolvedValue(all.slice(1));
  // The page before the rest holds 2 and 1; every later one also has 3, which must come first.
  vi.mocked(getThumbnails).mockReset().mockResolvedValueOnce(all.slice(1)).mockResolvedValue(all);
  // Reads the last character of each source, so the ids in this test must be single characters.
  const shown = () =>
    [...document.querySelectorAll<HTMLImageElement>('.gallery_picture img')].map(({ src }) => src.at(-1));
  let rest = drawPage(<ImageArchive />);
  await expect.poll(shown).toEqual(['2', '1']);
  rest(true);
  rest(false);
  await expect.poll(shown).toEqual(['3', '2', '1']);

  // The pause came during a look at a picture.
  vi.mocked(getThumbnails).mockResolvedValue([{ ...all[0], id: '4', mediumThumbnail: `${pixel}#4` }, ...all]);
  // The archive is left for the viewer and drawn anew, so 4 must join pictures that were kept and
  // not loaded by this drawing.
  actions.redirectImageToFullScreenMode('3', ['3'], false, true);
  clearDrawing();
  rest = drawPage(<ImageArchive />);
  await expect.poll(shown).toEqual(['4', '3', '2', '1']);

  // All were deleted on another phone.
  vi.mocked(getAllImageMetaData).mockResolvedValue([]);
  vi.mocked(getThumbnails).mockResolvedValue([]);
  rest(true);
  rest(false);
  await expect.element(page.getByText('No data')).toBeVisible();
});

test('after the chosen camera has left the home, the archive shows all pictures again', async () => {
  vi.mocked(getAllImageMetaData).mockReset().mockResolvedValue([]);
  vi.mocked(getThumbnails).mockReset().mockResolvedValue([]);
  for (const { id } of cameras)
    entityCache.devicePluginByDeviceId.define(id, { supportedDevice: { IsCamera: true } } as never);
  // The choice outlives the device: it still names the garden after that camera is removed below,
  // and the page has to notice this itself.
  SelectionComponentStore.set('Camera Selection', { items: [], selectedChildItem: 'garden' });
  draw(<ImageArchivePage />);
  await expect.element(page.getByRole('heading', { level: 1, name: 'garden' })).toBeVisible();
  clearDrawing();
  // The setup defines the garden camera again for the next test.
  void entityCache.devices.undefine('garden');
  draw(<ImageArchivePage />);
  await expect.element(page.getByRole('heading', { level: 1, name: 'Cameras' })).toBeVisible();
  await expect.poll(() => getAllImageMetaData).toHaveBeenLastCalledWith(undefined);
});

test('an opened category asks its cameras once and shows its own camera first; no picture moves the rows below', async () => {
  // The devices are listed as door, garden; this choice turns the order of requests and slides
  // into garden, door.
  entityCache.homepage.defaultCamera = { SecurityId: { Id: 'garden' } };
  const carousel = (isActive: boolean) => (
    <CategoryCameraCarousel
      cameraDeviceList={[...cameras]}
      category={{ CategoryId: 'SecurityId' } as never}
      isActive={isActive}
    />
  );
  const redraw = draw(carousel(false));
  expect(takeSnapshotFromCamera).not.toHaveBeenCalled();
  redraw(carousel(true));
  // Drawn again while already active, which must not order further snapshots.
  redraw(carousel(true));
  const asked = vi.mocked(takeSnapshotFromCamera).mock.calls.map(([{ target }]) => target);
  expect(asked).toEqual(['/capability/garden eye', '/capability/door eye']);
  const height = () => document.querySelector('.camera_carousel')!.clientHeight;
  const heightAtFirst = height();

  // The snapshot succeeds but its thumbnail does not. That too ends as a failed camera, which may
  // be asked again at once by the action below.
  vi.mocked(getThumbnailById).mockRejectedValueOnce({ errorcode: 1 });
  report('door', 'lost');
  await expect.element(page.getByText('There is no picture')).toBeInTheDocument();
  expect(height()).toBe(heightAtFirst);
  actions.captureHomescreenImage('door eye');
  report('door', 'one');
  report('garden', 'two');
  await expect.poll(() => document.querySelectorAll('.camera_picture')).toHaveLength(2);
  expect(height()).toBe(heightAtFirst);
  // As after a pause: the cameras are asked anew, but not more often than they may.
  const now = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 60_000);
  actions.refreshCapabilityStates();
  actions.refreshCapabilityStates();
  // Two orders on opening, one for the door after its failure and two from the first refresh make
  // five. The second refresh comes at the same instant and adds none.
  expect(takeSnapshotFromCamera).toHaveBeenCalledTimes(5);
  now.mockRestore();
  await page.getByRole('group', { name: '1 / 2' }).getByRole('button').click();
  // The ids are those of the stored pictures in the order of their list, which the carousel passes
  // on when a slide is clicked.
  expect(getStore('imageViewer').state.fullScreenImagesInfos).toMatchObject({
    selectedImageId: 'two',
    imageIdList: ['two', 'one'],
    isDeleteButtonHide: true,
  });
});
