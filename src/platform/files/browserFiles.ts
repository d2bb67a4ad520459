import { openBlobStore } from './blobStore';
import type { FileStore } from './types';

const ROOT = 'file:///';

/** Handles of the stored files by path. The bytes stay on disk until somebody reads them. */
const blobs = new Map<string, Blob>();
const addresses = new Map<string, string>();

const opening = openBlobStore().then(async (store) => {
  for (const [path, blob] of await store.readAll()) blobs.set(path, blob);
  return store;
});

/** The path that a loadable address was made from, or the address itself. */
const toPath = (uri: string): string =>
  uri.startsWith('blob:') && uri.includes(`#${ROOT}`) ? uri.slice(uri.indexOf('#') + 1) : uri;

const revoke = (address: string): void => URL.revokeObjectURL(address.split('#')[0]!);

function forget(path: string): void {
  const address = addresses.get(path);
  if (address) revoke(address);
  addresses.delete(path);
  blobs.delete(path);
}

async function findBlob(uri: string): Promise<Blob | undefined> {
  const path = toPath(uri);
  if (path.startsWith(ROOT)) {
    const store = await opening;
    // Another tab may have written it since.
    return blobs.get(path) ?? store.read(path);
  }
  const reply = await fetch(path).catch(() => undefined);
  return reply?.ok ? reply.blob() : undefined;
}

async function readBlob(uri: string): Promise<Blob> {
  const blob = await findBlob(uri);
  if (!blob) throw new Error('File not found');
  return blob;
}

async function writeBlob(uri: string, blob: Blob): Promise<void> {
  const path = toPath(uri);
  if (!path.startsWith(ROOT)) throw new Error('Not a path of the app');
  await (await opening).write(path, blob);
  forget(path);
  blobs.set(path, blob);
}

async function deleteFile(uri: string): Promise<void> {
  await readBlob(uri);
  const path = toPath(uri);
  if (!path.startsWith(ROOT)) return revoke(path);
  await (await opening).remove(path);
  forget(path);
}

/** Files under paths like those of a phone, kept in the browser's own database. */
export const browserFiles: FileStore = {
  documentsDirectory: `${ROOT}documents/`,
  cacheDirectory: `${ROOT}cache/`,
  // A store that cannot be read fails the calls that need it, not the start of the app.
  ready: opening.then(
    () => undefined,
    () => undefined,
  ),

  toLoadableUri(uri) {
    const blob = blobs.get(uri);
    if (!blob) return uri;
    const known = addresses.get(uri);
    if (known) return known;
    // The path behind the "#" leads back to the file and keeps its name and extension readable.
    const address = `${URL.createObjectURL(blob)}#${uri}`;
    addresses.set(uri, address);
    return address;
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
  // A path needs no directory here.
  makeDirectory: async () => undefined,
  copy: async (from, to) => writeBlob(to, await readBlob(from)),
  async move(from, to) {
    if (toPath(from) === toPath(to)) return;
    await writeBlob(to, await readBlob(from));
    await deleteFile(from);
  },
  delete: deleteFile,

  async download(url, to) {
    const reply = await fetch(url);
    if (reply.ok) await writeBlob(to, await reply.blob());
    return { status: reply.status };
  },
  toFormFile: async (uri, name, type) => new File([await readBlob(uri)], name, { type }),

  canExport: async () => true,
  async export(uri) {
    const address = URL.createObjectURL(await readBlob(uri));
    const link = document.createElement('a');
    link.href = address;
    link.download = toPath(uri).split('/').pop() ?? '';
    link.click();
    // The download has begun only after this turn.
    setTimeout(() => URL.revokeObjectURL(address), 60_000);
  },
};
