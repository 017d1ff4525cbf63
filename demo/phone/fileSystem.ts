/*
 * Keeps the phone's files as blobs in memory, by full path. Folders must be known before they
 * resolve, and getFolder adds new ones. Writers note what they wrote, and the gallery accepts a
 * path once it has contents.
 */
import type { FileSystem, Folder, NativeFile } from '../../src/phone/phone.ts';
import { notes } from './notes.ts';

const cacheDirectory = 'file:///data/cache/';

/** By path, for as long as the page lives. */
const contents = new Map<string, Blob>();
/**
 * Entries end in a slash; asFolder brings addresses into that form before they are compared.
 */
const folders = new Set([cacheDirectory, 'file:///storage/emulated/0/']);

const asFolder = (address: string): string => (address.endsWith('/') ? address : `${address}/`);

/**
 * Opening checks and creates nothing: a file exists from its first truncate or write.
 */
const openFile = (path: string): NativeFile => ({
  createWriter: async () => ({
    truncate: async (length) => void contents.set(path, (contents.get(path) ?? new Blob()).slice(0, length)),
    write: async (data) => {
      // Writing starts at the first byte and keeps what lies beyond: 5 bytes over 14 leave the
      // last 9. Truncate first to replace a file.
      const tail = (contents.get(path) ?? new Blob()).slice(data.size);
      const content = new Blob([data, tail], { type: data.type });
      contents.set(path, content);
      notes.files.push({ path, type: content.type, size: content.size });
    },
  }),
});

const openFolder = (address: string): Folder => ({
  getFile: async (name) => openFile(address + name),
  getFolder: async (name) => {
    folders.add(asFolder(address + name));
    return openFolder(asFolder(address + name));
  },
});

/** Knows the cache and the shared storage; the app's own public folder does not exist at first. */
export const files: FileSystem = {
  cacheDirectory,
  resolveFolder: async (address) => {
    if (!folders.has(asFolder(address))) throw new Error(`There is no folder ${address}`);
    return openFolder(asFolder(address));
  },
};

export const gallery = {
  save: async (path: string): Promise<void> => {
    if (!contents.has(path)) throw new Error(`There is no file ${path}`);
    notes.pictures.push(path);
  },
};
