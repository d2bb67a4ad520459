// The older calls run off the script thread and tell a download's status, which the newer
// classes do not.
import * as FileSystem from 'expo-file-system/legacy';
import * as Sharing from 'expo-sharing';
import type { FileStore, FormFile } from './types';

const bundled = /^asset:\/|^file:\/\/\/android_(asset|res)\/|\/ExponentAsset-/;

export const nativeFiles: FileStore = {
  documentsDirectory: FileSystem.documentDirectory ?? '',
  cacheDirectory: FileSystem.cacheDirectory ?? '',
  ready: Promise.resolve(),
  toLoadableUri: (uri) => uri,
  isPackagedAsset: (reference) =>
    bundled.test(reference) ||
    (!!FileSystem.bundleDirectory && reference.startsWith(FileSystem.bundleDirectory)),

  async getInfo(uri) {
    const info = await FileSystem.getInfoAsync(uri);
    return info.exists ? { exists: true, size: info.size } : { exists: false };
  },
  readText: (uri) => FileSystem.readAsStringAsync(uri),
  writeText: (uri, text) => FileSystem.writeAsStringAsync(uri, text),
  makeDirectory: (uri) => FileSystem.makeDirectoryAsync(uri, { intermediates: true }),
  copy: (from, to) => FileSystem.copyAsync({ from, to }),
  move: (from, to) => FileSystem.moveAsync({ from, to }),
  delete: (uri) => FileSystem.deleteAsync(uri),

  async download(url, to) {
    const { status } = await FileSystem.downloadAsync(url, to);
    if (status < 200 || status > 299) await FileSystem.deleteAsync(to, { idempotent: true });
    return { status };
  },

  // React Native reads the file itself when the form is sent.
  toFormFile: async (uri, name, type) => ({ uri, name, type }) as unknown as FormFile,
  canExport: () => Sharing.isAvailableAsync(),
  export: (uri, { mimeType, title }) => Sharing.shareAsync(uri, { mimeType, dialogTitle: title }),
};
