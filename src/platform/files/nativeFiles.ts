// Use the legacy API, because it runs outside of the JavaScript thread and returns the status of a
// download. The new classes do neither.
import * as FileSystem from 'expo-file-system/legacy';
import * as Sharing from 'expo-sharing';
import { createId } from '../ids';
import { replaceDocumentsFolderInFileUri } from './replaceDocumentsFolderInFileUri';
import type { FileStore, FormFile } from './types';

const PACKAGED_ASSET_PATTERN = /^asset:\/|^file:\/\/\/android_(asset|res)\/|\/ExponentAsset-/;

const documentsDirectory = FileSystem.documentDirectory ?? '';
const cacheDirectory = FileSystem.cacheDirectory ?? '';
/**
 * Replaces an old documents folder in the URI of a file. An update of the app can move this folder,
 * so all functions of this file correct the URIs that they receive.
 */
const toCurrentUri = (uri: string): string =>
  replaceDocumentsFolderInFileUri(uri, documentsDirectory);

export const nativeFiles: FileStore = {
  documentsDirectory,
  cacheDirectory,
  ready: Promise.resolve(),
  toLoadableUri: toCurrentUri,
  isPackagedAsset: (reference) =>
    PACKAGED_ASSET_PATTERN.test(reference) ||
    (!!FileSystem.bundleDirectory && reference.startsWith(FileSystem.bundleDirectory)),

  async getInfo(uri) {
    const info = await FileSystem.getInfoAsync(toCurrentUri(uri));
    return info.exists ? { exists: true, size: info.size } : { exists: false };
  },
  readText: (uri) => FileSystem.readAsStringAsync(toCurrentUri(uri)),
  writeText: (uri, text) => FileSystem.writeAsStringAsync(toCurrentUri(uri), text),
  makeDirectory: (uri) => FileSystem.makeDirectoryAsync(toCurrentUri(uri), { intermediates: true }),
  copy: (from, to) => FileSystem.copyAsync({ from: toCurrentUri(from), to: toCurrentUri(to) }),
  move: (from, to) => FileSystem.moveAsync({ from: toCurrentUri(from), to: toCurrentUri(to) }),
  delete: (uri) => FileSystem.deleteAsync(toCurrentUri(uri)),

  async download(url, to) {
    // Download to a temporary file first. If the connection breaks, no incomplete file remains at
    // the path `to`.
    const partialFile = `${cacheDirectory}${createId()}.part`;
    const download = FileSystem.createDownloadResumable(url, partialFile, {
      // Use a foreground session. On iPhones, a download in a background session would never end if
      // the device is offline.
      sessionType: FileSystem.FileSystemSessionType.FOREGROUND,
    });
    try {
      const result = await download.downloadAsync();
      const status = result?.status ?? 0;
      if (status >= 200 && status <= 299) {
        await FileSystem.moveAsync({ from: partialFile, to: toCurrentUri(to) });
      }
      return { status };
    } finally {
      // Even after the download has ended, only `cancelAsync` removes the library's progress
      // listener.
      download.cancelAsync().catch(() => undefined);
      await FileSystem.deleteAsync(partialFile, { idempotent: true }).catch(() => undefined);
    }
  },

  // Return a record with the URI instead of a file. React Native accepts it in a `FormData`, and
  // reads the file when it sends the request.
  toFormFile: async (uri, name, type) =>
    ({ uri: toCurrentUri(uri), name, type }) as unknown as FormFile,
  canExport: () => Sharing.isAvailableAsync(),
  export: (uri, { mimeType, title }) =>
    Sharing.shareAsync(toCurrentUri(uri), { mimeType, dialogTitle: title }),
};
