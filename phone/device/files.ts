import { Buffer } from 'node:buffer';
import fs from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import type { NativeValue } from './NativeValue';
import type { SendRequest } from './request';

const toPath = (uri: string): string => decodeURIComponent(uri.replace(/^file:\/\//, ''));
export const readFile = (uri: string): Buffer => fs.readFileSync(toPath(uri));

const PHOTO_BASE64 =
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8BQDwAEhQGAhKmMIQAAAABJRU5ErkJggg==';

export function createPhotoFile(folder: string): string {
  const file = path.join(folder, 'cache', 'photo.png');
  fs.writeFileSync(file, Buffer.from(PHOTO_BASE64, 'base64'));
  return String(pathToFileURL(file));
}

/**
 * The session type for downloads in the foreground. With all other types, downloads never settle
 * after the connection breaks.
 */
const FOREGROUND_DOWNLOAD_SESSION_TYPE = 1;

/** Simulates the native code of `expo-file-system`. */
export function simulateFileSystem(documents: string, cache: string, request: SendRequest) {
  let areDownloadsInterrupted = false;
  const [documentDirectory, cacheDirectory] = [documents, cache].map(
    (at) => `${pathToFileURL(at)}/`,
  );
  async function download(url: string, to: string, isForeground = false) {
    if (url.startsWith('file:')) {
      fs.copyFileSync(toPath(url), toPath(to));
      return { status: 200, uri: to, headers: {}, md5: '' };
    }
    const { status, body, headers } = await request({ method: 'GET', url, headers: [] }).reply;
    if (areDownloadsInterrupted) {
      fs.writeFileSync(toPath(to), body.subarray(0, body.length / 3));
      if (isForeground) throw new Error('unexpected end of stream');
      // An interrupted background download never settles: Android does not report the error, and an
      // iPhone keeps retrying.
      return new Promise<never>(() => undefined);
    }
    fs.writeFileSync(toPath(to), body);
    return { status, uri: to, headers: Object.fromEntries(headers), md5: '' };
  }

  const module = {
    documentDirectory,
    cacheDirectory,
    bundleDirectory: 'file:///phone/bundle/',
    getInfoAsync: async (uri: string) => {
      const info = fs.statSync(toPath(uri), { throwIfNoEntry: false });
      return info
        ? {
            exists: true,
            uri,
            size: info.size,
            isDirectory: info.isDirectory(),
            modificationTime: info.mtimeMs / 1000,
          }
        : { exists: false, isDirectory: false };
    },
    readAsStringAsync: async (uri: string, { encoding = 'utf8' } = {}) =>
      fs.readFileSync(toPath(uri), encoding as BufferEncoding),
    writeAsStringAsync: async (uri: string, text: string, { encoding = 'utf8' } = {}) =>
      fs.writeFileSync(toPath(uri), text, encoding as BufferEncoding),
    deleteAsync: async (uri: string, { idempotent = false } = {}) =>
      fs.rmSync(toPath(uri), { recursive: true, force: idempotent }),
    makeDirectoryAsync: async (uri: string, { intermediates = false } = {}) =>
      void fs.mkdirSync(toPath(uri), { recursive: intermediates }),
    readDirectoryAsync: async (uri: string) => fs.readdirSync(toPath(uri)),
    copyAsync: async ({ from, to }: { from: string; to: string }) =>
      fs.cpSync(toPath(from), toPath(to), { recursive: true }),
    moveAsync: async ({ from, to }: { from: string; to: string }) =>
      fs.renameSync(toPath(from), toPath(to)),
    downloadAsync: download,
    downloadResumableStartAsync: (url: string, to: string, _id: string, options: NativeValue) =>
      download(url, to, options.sessionType === FOREGROUND_DOWNLOAD_SESSION_TYPE),
    getFreeDiskStorageAsync: async () => 1e10,
    getTotalDiskCapacityAsync: async () => 1e11,
  };
  return {
    module,
    /** Sets whether the connection breaks in the middle of each download. */
    interruptDownloads: (isInterrupted: boolean) => {
      areDownloadsInterrupted = isInterrupted;
    },
  };
}
