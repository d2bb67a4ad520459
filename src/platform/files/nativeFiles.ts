// The older calls run off the script thread and tell a download's status, which the newer
// classes do not.
import * as FileSystem from 'expo-file-system/legacy';
import * as Sharing from 'expo-sharing';
import { createId } from '../ids';
import { followMove } from './followMove';
import type { FileStore, FormFile } from './types';

const bundled = /^asset:\/|^file:\/\/\/android_(asset|res)\/|\/ExponentAsset-/;

const documentsDirectory = FileSystem.documentDirectory ?? '';
const cacheDirectory = FileSystem.cacheDirectory ?? '';
const find = (uri: string): string => followMove(uri, documentsDirectory);

export const nativeFiles: FileStore = {
  documentsDirectory,
  cacheDirectory,
  ready: Promise.resolve(),
  toLoadableUri: find,
  isPackagedAsset: (reference) =>
    bundled.test(reference) ||
    (!!FileSystem.bundleDirectory && reference.startsWith(FileSystem.bundleDirectory)),

  async getInfo(uri) {
    const info = await FileSystem.getInfoAsync(find(uri));
    return info.exists ? { exists: true, size: info.size } : { exists: false };
  },
  readText: (uri) => FileSystem.readAsStringAsync(find(uri)),
  writeText: (uri, text) => FileSystem.writeAsStringAsync(uri, text),
  makeDirectory: (uri) => FileSystem.makeDirectoryAsync(uri, { intermediates: true }),
  copy: (from, to) => FileSystem.copyAsync({ from: find(from), to }),
  move: (from, to) => FileSystem.moveAsync({ from: find(from), to }),
  delete: (uri) => FileSystem.deleteAsync(find(uri)),

  async download(url, to) {
    // A line that breaks leaves a piece behind, which nobody may take for the file.
    const part = `${cacheDirectory}${createId()}.part`;
    const download = FileSystem.createDownloadResumable(url, part, {
      // The other kind never ends on an iPhone whose line is down.
      sessionType: FileSystem.FileSystemSessionType.FOREGROUND,
    });
    try {
      const status = (await download.downloadAsync())?.status ?? 0;
      if (status >= 200 && status <= 299) await FileSystem.moveAsync({ from: part, to });
      return { status };
    } finally {
      // Otherwise it listens for its progress for ever.
      download.cancelAsync().catch(() => undefined);
      await FileSystem.deleteAsync(part, { idempotent: true }).catch(() => undefined);
    }
  },

  // React Native reads the file itself when the form is sent.
  toFormFile: async (uri, name, type) => ({ uri: find(uri), name, type }) as unknown as FormFile,
  canExport: () => Sharing.isAvailableAsync(),
  export: (uri, { mimeType, title }) =>
    Sharing.shareAsync(find(uri), { mimeType, dialogTitle: title }),
};
