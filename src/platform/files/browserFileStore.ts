import { revokeNamedBlobUrl } from './namedBlobUrls';
import { StoredFiles } from './StoredFiles';
import type { FileStore } from './types';

/*
 * The functions in this file accept three kinds of URIs:
 *
 * - the path of a stored file, such as "file:///documents/a.jpg"
 * - the `blob:` URL of a stored file from `toLoadableUri`, which images and players can load
 * - the URL of any other file, such as a picked image. Such a file can be read and deleted, but not
 *   written.
 */

const ROOT_URI = 'file:///';

const storedFiles = new StoredFiles();

/**
 * Returns the path of a stored file, or undefined if the URI does not belong to a stored file. The
 * `blob:` URL of a stored file contains the path after "#".
 */
function getStoredPath(uri: string): string | undefined {
  const path = uri.replace(/^blob:[^#]*#/, '');
  return path.startsWith(ROOT_URI) ? path : undefined;
}

async function fetchBlob(url: string): Promise<Blob> {
  const response = await fetch(url);
  if (!response.ok) throw new Error(`The file cannot be loaded: ${response.status}`);
  return response.blob();
}

/** Returns the body of a response. Calls `onProgress` whenever a part of the body has arrived. */
async function readBody(response: Response, onProgress?: () => void): Promise<Blob> {
  if (!response.body || !onProgress) return response.blob();
  const reader = response.body.getReader();
  const parts: BlobPart[] = [];
  for (;;) {
    const { done, value } = await reader.read();
    if (done) return new Blob(parts);
    parts.push(value);
    onProgress();
  }
}

async function readBlob(uri: string): Promise<Blob> {
  const path = getStoredPath(uri);
  if (path === undefined) return fetchBlob(uri);
  const blob = await storedFiles.get(path);
  if (!blob) throw new Error('File not found');
  return blob;
}

async function writeBlob(uri: string, blob: Blob): Promise<void> {
  const path = getStoredPath(uri);
  if (path === undefined) throw new Error('Not a path of the app');
  await storedFiles.set(path, blob);
}

async function deleteFile(uri: string): Promise<void> {
  const path = getStoredPath(uri);
  if (path === undefined) {
    revokeNamedBlobUrl(uri);
    return;
  }
  // Reject if the file does not exist. This is fast, because it does not load the file's content.
  await readBlob(path);
  await storedFiles.remove(path);
}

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

/** The browser's replacement for the file system of a phone. Stores files in IndexedDB. */
export const browserFileStore: FileStore = {
  documentsDirectory: `${ROOT_URI}documents/`,
  cacheDirectory: `${ROOT_URI}cache/`,
  ready: storedFiles.waitUntilLoaded(),

  toLoadableUri: (uri) => storedFiles.getUrl(uri) ?? uri,
  isPackagedAsset: (reference) => reference.startsWith('/assets/'),

  async getInfo(uri) {
    // Web addresses are not files on this device. Do not download them only to find out their size.
    if (/^https?:/i.test(uri)) return { exists: false };
    const path = getStoredPath(uri);
    const blob =
      path === undefined
        ? // If this fails, the browser no longer has the picked file.
          await fetchBlob(uri).catch(() => undefined)
        : await storedFiles.get(path);
    return blob ? { exists: true, size: blob.size } : { exists: false };
  },
  async readText(uri) {
    // `Blob.text` would be simpler, but the simulated browser of the tests lacks it.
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
    const isSameFile = (getStoredPath(from) ?? from) === (getStoredPath(to) ?? to);
    if (isSameFile) return;
    await writeBlob(to, await readBlob(from));
    await deleteFile(from);
  },
  delete: deleteFile,

  async download(url, to, onProgress) {
    const response = await fetch(url);
    if (response.ok) await writeBlob(to, await readBody(response, onProgress));
    return { status: response.status };
  },
  toFormFile: async (uri, name, type) => new File([await readBlob(uri)], name, { type }),

  canExport: async () => true,
  async export(uri) {
    const path = getStoredPath(uri) ?? uri;
    downloadBlob(await readBlob(uri), path.split('/').pop() ?? '');
  },
};
