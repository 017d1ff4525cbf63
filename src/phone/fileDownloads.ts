/*
 * Fetches files and writes them to the phone's storage through its native file service. The path
 * runs from the fetched blob through the folder and the file to a writer, which empties the file
 * before it writes. A caller who hands over a blob learns of failures; one who hands over an
 * address does not, as that work goes on after the answer.
 */
import { log } from '../log/log.ts';
import { type Folder, type NativeFile, phone } from './phone.ts';

export interface Download {
  path: string;
}

/** The last folder of the address is made when it is missing. */
async function openFolder(address: string): Promise<Folder> {
  const { files } = phone();
  if (!files) throw new Error('The phone offers no file system');
  try {
    return await files.resolveFolder(address);
  } catch (error) {
    const [, parent, name] = /^(.*\/)([^/]+)\/?$/.exec(address) ?? [];
    try {
      return await (await files.resolveFolder(parent!)).getFolder(name!);
    } catch {
      console.error('resolveLocalFileSystemURL error', error);
      throw error;
    }
  }
}

async function createWriter(file: NativeFile) {
  try {
    return await file.createWriter();
  } catch (error) {
    log.warn('Error writing file to phone storage', error);
    throw error;
  }
}

export const convertBase64ToBlob = async (data: string): Promise<Blob> => (await fetch(data)).blob();

export async function downloadBlobToDevice(blob: Blob, folder: string, fileName: string): Promise<Download> {
  const file = await (await openFolder(folder)).getFile(fileName);
  const writer = await createWriter(file);
  // Or the end of a longer old file stays behind the new content.
  await writer.truncate(0);
  await writer.write(blob);
  return { path: folder };
}

/** Answers at once; the file follows. */
export async function downloadToDevice(url: string, folder: string, fileName: string): Promise<Download> {
  fetchBlob(url)
    .then((blob) => downloadBlobToDevice(blob, folder, fileName))
    .catch((error) => log.warn('The download failed', error));
  return { path: '' };
}

async function fetchBlob(url: string): Promise<Blob> {
  const answer = await fetch(url);
  // `fetch` resolves on a status such as 404, too, and the error page would be stored as the file.
  if (!answer.ok) throw new Error(`The file could not be fetched: status ${answer.status}`);
  return answer.blob();
}
