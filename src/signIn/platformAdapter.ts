/*
 * Puts sign-in pages, downloads, push messages and device data behind one object. Most entries
 * pass straight to sibling modules, while each download first goes through the storage permission.
 * `setup` marks the page at once but leaves push and text zoom to a callback that runs when the
 * phone is ready.
 */
import { staticConfig } from '../config/staticConfig.ts';
import {
  convertBase64ToBlob,
  type Download,
  downloadBlobToDevice,
  downloadToDevice,
} from '../phone/fileDownloads.ts';
import { phone } from '../phone/phone.ts';
import { changePassword, signIn, signUp, termsAndConditions, webShop } from './inAppBrowserFlows.ts';
import { device, open, setup, withMobileCapabilities } from './mobileBridge.ts';
import { createPushService, pushNotifications } from './pushNotifications.ts';
import { refreshSignIn } from './tokenRefresh.ts';

type PlatformName = 'Android' | 'iOS' | 'Other';

const publicFolder = 'file:///storage/emulated/0/Brivola/';

/**
 * Resolves at once if the phone has no such permission service or the right is already granted. A
 * denial throws the answer object itself, not an Error.
 */
async function askForStorage(): Promise<void> {
  const permission = phone().storagePermission;
  if (!permission || (await permission.check()).hasPermission) return;
  const answer = await permission.request();
  if (!answer.hasPermission) throw answer;
}

/**
 * The gallery saves from a file, so the blob goes to the cache folder first. The returned path is
 * that cached file's.
 */
async function downloadBlob(blob: Blob, fileName: string): Promise<Download> {
  await askForStorage();
  const { files, gallery } = phone();
  if (!files || !gallery) throw new Error('The phone offers no picture gallery');
  const folder = await downloadBlobToDevice(blob, files.cacheDirectory, fileName);
  const path = folder.path + fileName;
  await gallery.save(path);
  return { path };
}

/** All that depends on the platform. */
export const platformAdapter = {
  get name(): PlatformName {
    return phone().device.platform === 'iOS' ? 'iOS' : 'Android';
  },
  isApp: true,
  capabilities: withMobileCapabilities({ pushNotifications }),

  redirectTo: {
    login: signIn,
    signUp,
    changePassword,
    termsAndConditions,
    webShop,
    // The name is read on the call, because `platformAdapter` does not exist yet while its own
    // literal is evaluated.
    appStore: () => open(staticConfig.paths.appStores[platformAdapter.name]),
  },

  async download(url: string, fileName: string): Promise<Download> {
    await askForStorage();
    return downloadToDevice(url, publicFolder, fileName);
  },
  downloadBlob,
  downloadBase64EncodedFile: async (data: string, fileName: string): Promise<Download> =>
    downloadBlob(await convertBase64ToBlob(data), fileName),

  setup(): void {
    document.documentElement.classList.add('android', 'mobile');
    setup(() => {
      createPushService();
      phone().accessibility?.usePreferredTextZoom(false);
    });
  },

  /** Set-up screens call the functions of the illustration that they show. */
  currentAnimationFrame: (): Window | null | undefined => document.querySelector('iframe')?.contentWindow,

  open,
  device,
  refreshToken: refreshSignIn,
};
