import { openBlobStore } from './blobStore';
import type { FileStore } from './types';

const ROOT_URI = 'file:///';

/**
 * The stored files by path. A `Blob` does not contain the data: the browser keeps the data on the
 * disk until it is read.
 */
const blobs = new Map<string, Blob>();
/** The `blob:` URLs that `toLoadableUri` has created, by path. */
const blobUrls = new Map<string, string>();

const openingStore = openBlobStore().then(async (store) => {
  const storedBlobs = await store.readAll();
  storedBlobs.forEach((blob, path) => blobs.set(path, blob));
  return store;
});

/**
 * Returns the path of a file from a URL that `toLoadableUri` has created. Returns all other URLs
 * unchanged.
 */
const toFilePath = (uri: string): string =>
  uri.startsWith('blob:') && uri.includes(`#${ROOT_URI}`) ? uri.slice(uri.indexOf('#') + 1) : uri;

const revokeBlobUrl = (blobUrl: string): void => URL.revokeObjectURL(blobUrl.split('#')[0]!);

function removeFromMemory(path: string): void {
  const blobUrl = blobUrls.get(path);
  if (blobUrl) revokeBlobUrl(blobUrl);
  blobUrls.delete(path);
  blobs.delete(path);
}

async function findBlob(uri: string): Promise<Blob | undefined> {
  const path = toFilePath(uri);
  if (path.startsWith(ROOT_URI)) {
    const store = await openingStore;
    // Also look in the store, because another tab may have written the file since this tab has
    // started.
    return blobs.get(path) ?? store.read(path);
  }
  const response = await fetch(path).catch(() => undefined);
  return response?.ok ? response.blob() : undefined;
}

async function readBlob(uri: string): Promise<Blob> {
  const blob = await findBlob(uri);
  if (!blob) throw new Error('File not found');
  return blob;
}

async function writeBlob(uri: string, blob: Blob): Promise<void> {
  const path = toFilePath(uri);
  if (!path.startsWith(ROOT_URI)) throw new Error('Not a path of the app');
  const store = await openingStore;
  await store.write(path, blob);
  removeFromMemory(path);
  blobs.set(path, blob);
}

async function deleteFile(uri: string): Promise<void> {
  // `readBlob` rejects if the file does not exist.
  await readBlob(uri);
  const path = toFilePath(uri);
  if (!path.startsWith(ROOT_URI)) {
    revokeBlobUrl(path);
    return;
  }
  const store = await openingStore;
  await store.remove(path);
  removeFromMemory(path);
}

/** Stores files in IndexedDB. The paths look like the paths on a phone. */
export const browserFiles: FileStore = {
  documentsDirectory: `${ROOT_URI}documents/`,
  cacheDirectory: `${ROOT_URI}cache/`,
  // Ignore a failure, so that the app can start. Later calls then reject.
  ready: openingStore.then(
    () => undefined,
    () => undefined,
  ),

  toLoadableUri(uri) {
    const blob = blobs.get(uri);
    if (!blob) return uri;
    const existingUrl = blobUrls.get(uri);
    if (existingUrl) return existingUrl;
    // Add the path after the "#". `toFilePath` finds the file by this path, and other code reads
    // the extension.
    const blobUrl = `${URL.createObjectURL(blob)}#${uri}`;
    blobUrls.set(uri, blobUrl);
    return blobUrl;
  },
  isPackagedAsset: (reference) => reference.startsWith('/assets/'),

  async getInfo(uri) {
    if (/^https?:/i.test(uri)) return { exists: false };
    const blob = await findBlob(uri);
    return blob ? { exists: true, size: blob.size } : { exists: false };
  },
  async readText(uri) {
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
    if (toFilePath(from) === toFilePath(to)) return;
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
    const blobUrl = URL.createObjectURL(await readBlob(uri));
    const link = document.createElement('a');
    link.href = blobUrl;
    link.download = toFilePath(uri).split('/').pop() ?? '';
    link.click();
    // Revoke the URL only after a minute: the browser reads it after `click` has returned, and
    // large files take longer.
    setTimeout(() => URL.revokeObjectURL(blobUrl), 60_000);
  },
};
