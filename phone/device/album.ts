import fs from 'node:fs';
import path from 'node:path';
import { fileURLToPath } from 'node:url';
import type { ImagePickerOptions } from 'expo-image-picker';
import { createPhotoFile } from './files';
import { pause } from './node';
import type { Platform } from './reactNative';

interface AlbumOptions {
  platform: Platform;
  folder: string;
  /**
   * Whether a modal of the app is still closing. During that time, an iPhone does not open the
   * album.
   */
  isModalClosing: () => boolean;
  onProblem: (problem: string) => void;
}

const ALBUM_PHOTO = {
  width: 1,
  height: 1,
  type: 'image',
  mimeType: 'image/png',
  fileName: 'photo.png',
  fileSize: 70,
};

/**
 * Whether the photos of an iPhone are stored in the cloud. If so, the album closes immediately
 * after the choice, and the photo arrives later.
 */
export const simulatedCloudPhotoLibrary = { hasPhotos: false };

/** Simulates the native modules for the photo album. The album contains one transparent photo. */
export function simulatePhotoAlbum({ platform, folder, isModalClosing, onProblem }: AlbumOptions) {
  const latePhotoFile = path.join(folder, 'late-photo');
  let isAppEnding = false;
  let isOpen = false;
  const filesWithBackground = new Set<string>();

  const picker = {
    launchImageLibraryAsync: async (options: ImagePickerOptions) => {
      if (platform === 'ios' && isModalClosing()) {
        onProblem('The album does not open, because a modal is still closing');
        return new Promise(() => undefined);
      }
      if (isAppEnding) {
        fs.writeFileSync(latePhotoFile, createPhotoFile(folder));
        return new Promise(() => undefined);
      }
      if (simulatedCloudPhotoLibrary.hasPhotos) {
        isOpen = true;
        await pause(1000);
        isOpen = false;
        await pause(3000);
      }
      const isReencoded = options.quality !== 1 && !options.allowsEditing;
      if (isReencoded || options.preferredAssetRepresentationMode === 'compatible') {
        onProblem(
          'With these options, the album converts the photo to a JPEG, which is larger and has no transparency',
        );
      }
      return { canceled: false, assets: [{ ...ALBUM_PHOTO, uri: createPhotoFile(folder) }] };
    },
    // Always null. If Android restarts the app while the user is choosing a photo, the app gets the
    // photo from `latePhoto` instead.
    getPendingResultAsync: async () => null,
  };

  const manipulator = {
    manipulate: (uri: string) => {
      const image = {
        ...ALBUM_PHOTO,
        saveAsync: async ({ format }: { format: string }) => {
          if (platform === 'android' && format === 'jpeg' && !filesWithBackground.has(uri)) {
            onProblem(
              'Transparent parts of the image become black, because the JPEG has no background color',
            );
          }
          const file = `${uri}.${format}`;
          fs.copyFileSync(fileURLToPath(uri), fileURLToPath(file));
          return { ...ALBUM_PHOTO, uri: file };
        },
        release: () => undefined,
      };
      const render = async () => image;
      const context: object = new Proxy(
        {},
        {
          get: (_, name) =>
            name === 'renderAsync' ? render : name === 'then' ? undefined : () => context,
        },
      );
      return context;
    },
  };

  /**
   * The app's own module `OmbrinWhiteGround`, which puts a white background behind transparent
   * images.
   */
  const whiteGround = {
    putOnWhite: async (uri: string) => {
      const copy = `${uri}.jpg`;
      fs.copyFileSync(fileURLToPath(uri), fileURLToPath(copy));
      filesWithBackground.add(copy);
      return copy;
    },
  };

  /**
   * Simulates the native module `OmbrinLatePhoto`. If Android has killed the app while the user was
   * choosing a photo, this module returns the photo after the restart.
   */
  const latePhoto = {
    take: async () => {
      if (!fs.existsSync(latePhotoFile)) return null;
      const uri = fs.readFileSync(latePhotoFile, 'utf8');
      fs.rmSync(latePhotoFile);
      return { uri, mimeType: ALBUM_PHOTO.mimeType, fileSize: ALBUM_PHOTO.fileSize };
    },
  };

  const ownModules: Record<string, object> =
    platform === 'ios'
      ? { OmbrinLatePhoto: { isAlbumOpen: async () => isOpen } }
      : { OmbrinLatePhoto: latePhoto, OmbrinWhiteGround: whiteGround };

  return {
    modules: { ExponentImagePicker: picker, ExpoImageManipulator: manipulator, ...ownModules },
    /** Makes the system end the app while the user chooses a photo. */
    endApp: () => {
      isAppEnding = true;
    },
  };
}
