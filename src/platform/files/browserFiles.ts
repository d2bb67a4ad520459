import { openBlobStore } from './blobStore';
import { MemoryFiles, removeFragment } from './MemoryFiles';
import type { FileStore } from './types';

/*
 * The functions in this file accept three kinds of URIs:
 *
 * - the path of a stored file, such as "file:///documents/a.jpg"
 * - the `blob:` URL of a stored file from `toLoadableUri`, which images and players can load
 * - any other URL, such as that of a picked image. It can be read and deleted, but not written.
 */

const ROOT_URI = 'file:///';

const memoryFiles = new MemoryFiles();

const openingStore = openBlobStore().then(async (store) => {
  const storedBlobs = await store.readAll();
  storedBlobs.forEach((blob, path) => memoryFiles.set(path, blob));
  return store;
});

/** Returns the path of a stored file, or undefined if the URI does not belong to a stored file. */
function getStoredPath(uri: string): string | undefined {
  const path = uri.startsWith('blob:') ? uri.slice(uri.indexOf('#') + 1) : uri;
  return path.startsWith(ROOT_URI) ? path : undefined;
}

async function findBlob(uri: string): Promise<Blob | undefined> {
  const path = getStoredPath(uri);
  if (path === undefined) {
    const response = await fetch(uri).catch(() => undefined);
    return response?.ok ? response.blob() : undefined;
  }
  const store = await openingStore;
  // Also look in the store, because another tab may have written the file since this tab has
  // started.
  return memoryFiles.get(path) ?? store.read(path);
}

async function readBlob(uri: string): Promise<Blob> {
  const blob = await findBlob(uri);
  if (!blob) throw new Error('File not found');
  return blob;
}

async function writeBlob(uri: string, blob: Blob): Promise<void> {
  const path = getStoredPath(uri);
  if (path === undefined) throw new Error('Not a path of the app');
  const store = await openingStore;
  await store.write(path, blob);
  memoryFiles.set(path, blob);
}

async function deleteFile(uri: string): Promise<void> {
  // First check that the file exists, and reject if not. This is fast, because a `Blob` only refers
  // to the data.
  await readBlob(uri);
  const path = getStoredPath(uri);
  if (path === undefined) {
    URL.revokeObjectURL(removeFragment(uri));
    return;
  }
  const store = await openingStore;
  await store.remove(path);
  memoryFiles.remove(path);
}

/** Lets the browser save a file among the user's downloads. */
function downloadBlob(blob: Blob, fileName: string): void {
  const url = URL.createObjectURL(blob);
  const link = document.createElement('a');
  link.href = url;
  link.download = fileName;
  link.click();
  // Revoke the URL only after a minute: the browser reads it after `click` has returned, and large
  // files take longer.
  setTimeout(() => URL.revokeObjectURL(url), 60_000);
}

/** Stores files in IndexedDB. The paths look like the paths on a phone. */
export const browserFiles: FileStore = {
  documentsDirectory: `${ROOT_URI}documents/`,
  cacheDirectory: `${ROOT_URI}cache/`,
  // Resolves even if the store cannot be opened, so that the app can start. All later calls then
  // reject.
  ready: openingStore.then(
    () => undefined,
    () => undefined,
  ),

  toLoadableUri: (uri) => memoryFiles.getUrl(uri) ?? uri,
  isPackagedAsset: (reference) => reference.startsWith('/assets/'),

  async getInfo(uri) {
    if (/^https?:/i.test(uri)) return { exists: false };
    const blob = await findBlob(uri);
    return blob ? { exists: true, size: blob.size } : { exists: false };
  },
  async readText(uri) {
    // Use a `FileReader`, because the test environment lacks `Blob.text`.
    const reader = new FileReader();
    reader.readAsText(await readBlob(uri));
    await new Promise((resolve) => (reader.onloadend = resolve));
    if (reader.error) throw reader.error;
    return String(reader.result);
  },
  writeText: (uri, text) => writeBlob(uri, new Blob([text], { type: 'text/plain' })),
  // Does nothing, because files can be written under any path without a directory.
  makeDirectory: async () => undefined,
  copy: async (from, to) => writeBlob(to, await readBlob(from)),
  async move(from, to) {
    const isSameFile =
      from === to || (!!getStoredPath(from) && getStoredPath(from) === getStoredPath(to));
    if (isSameFile) return;
    await writeBlob(to, await readBlob(from));
    await deleteFile(from);
  },
  delete: deleteFile,

  async download(url, to) {
    const response = await fetch(url);
    if (response.ok) await writeBlob(to, await response.blob());
    return { status: response.status };
  },
  toFormFile: async (uri, name, type) => new File([await readBlob(uri)], name, { type }),

  canExport: async () => true,
  async export(uri) {
    const path = getStoredPath(uri) ?? uri;
    downloadBlob(await readBlob(uri), path.split('/').pop() ?? '');
  },
};
