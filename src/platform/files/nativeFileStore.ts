// Use the legacy API. The new `File` class writes and deletes files on the JavaScript thread, and
// its downloads return no HTTP status.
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
const updateDocumentsFolderInUri = (uri: string): string =>
  replaceDocumentsFolderInFileUri(uri, documentsDirectory);

export const nativeFileStore: FileStore = {
  documentsDirectory,
  cacheDirectory,
  ready: Promise.resolve(),
  toLoadableUri: updateDocumentsFolderInUri,
  isPackagedAsset: (reference) =>
    PACKAGED_ASSET_PATTERN.test(reference) ||
    (!!FileSystem.bundleDirectory && reference.startsWith(FileSystem.bundleDirectory)),

  async getInfo(uri) {
    const info = await FileSystem.getInfoAsync(updateDocumentsFolderInUri(uri));
    return info.exists ? { exists: true, size: info.size } : { exists: false };
  },
  readText: (uri) => FileSystem.readAsStringAsync(updateDocumentsFolderInUri(uri)),
  writeText: (uri, text) => FileSystem.writeAsStringAsync(updateDocumentsFolderInUri(uri), text),
  makeDirectory: (uri) =>
    FileSystem.makeDirectoryAsync(updateDocumentsFolderInUri(uri), { intermediates: true }),
  copy: (from, to) =>
    FileSystem.copyAsync({
      from: updateDocumentsFolderInUri(from),
      to: updateDocumentsFolderInUri(to),
    }),
  move: (from, to) =>
    FileSystem.moveAsync({
      from: updateDocumentsFolderInUri(from),
      to: updateDocumentsFolderInUri(to),
    }),
  delete: (uri) => FileSystem.deleteAsync(updateDocumentsFolderInUri(uri)),

  async download(url, to, onProgress) {
    // Download to a temporary file first. If the connection breaks, no incomplete file remains at
    // the path `to`.
    const partialFile = `${cacheDirectory}${createId()}.part`;
    // Use a foreground session. On iPhones, a download in a background session would never end if the
    // device is offline.
    const options = { sessionType: FileSystem.FileSystemSessionType.FOREGROUND };
    const download = FileSystem.createDownloadResumable(url, partialFile, options, onProgress);
    try {
      const result = await download.downloadAsync();
      const status = result?.status ?? 0;
      if (status >= 200 && status <= 299) {
        await FileSystem.moveAsync({ from: partialFile, to: updateDocumentsFolderInUri(to) });
      }
      return { status };
    } finally {
      // Remove the library's progress listener, which otherwise remains after the download.
      download.cancelAsync().catch(() => undefined);
      await FileSystem.deleteAsync(partialFile, { idempotent: true }).catch(() => undefined);
    }
  },

  // Return a record with the URI instead of a file. React Native accepts it in a `FormData`, and
  // reads the file when it sends the request.
  toFormFile: async (uri, name, type) =>
    ({ uri: updateDocumentsFolderInUri(uri), name, type }) as unknown as FormFile,
  canExport: () => Sharing.isAvailableAsync(),
  export: (uri, { mimeType, title }) =>
    Sharing.shareAsync(updateDocumentsFolderInUri(uri), { mimeType, dialogTitle: title }),
};
