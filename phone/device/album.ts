import fs from 'node:fs';
import path from 'node:path';
import { fileURLToPath } from 'node:url';
import type { ImagePickerOptions } from 'expo-image-picker';
import { takePhoto } from './files';
import { pause } from './node';
import type { Platform } from './reactNative';

interface AlbumOptions {
  platform: Platform;
  folder: string;
  /** Whether a modal of the app is still closing. */
  isModalClosing: () => boolean;
  onProblem: (problem: string) => void;
}

const PICTURE = {
  width: 1,
  height: 1,
  type: 'image',
  mimeType: 'image/png',
  fileName: 'photo.png',
  fileSize: 70,
};

/**
 * Whether an iPhone keeps its photos in the cloud. The album then closes at once, and the photo
 * arrives later.
 */
export const cloud = { hasPhotos: false };

/** Simulates the native modules around the photo album. The album holds one transparent photo. */
export function createAlbum({ platform, folder, isModalClosing, onProblem }: AlbumOptions) {
  const late = path.join(folder, 'late-photo');
  let endsApp = false;
  let isOpen = false;
  const onWhite = new Set<string>();

  const picker = {
    launchImageLibraryAsync: async (options: ImagePickerOptions) => {
      if (platform === 'ios' && isModalClosing()) {
        onProblem('The album does not open, because a modal is still closing');
        return new Promise(() => undefined);
      }
      if (endsApp) {
        fs.writeFileSync(late, takePhoto(folder));
        return new Promise(() => undefined);
      }
      if (cloud.hasPhotos) {
        isOpen = true;
        await pause(1000);
        isOpen = false;
        await pause(3000);
      }
      const isRedrawn = options.quality !== 1 && !options.allowsEditing;
      if (isRedrawn || options.preferredAssetRepresentationMode === 'compatible') {
        onProblem(
          'With these options, the album converts the photo to a JPEG, which is larger and has no transparency',
        );
      }
      return { canceled: false, assets: [{ ...PICTURE, uri: takePhoto(folder) }] };
    },
    // Expo's module returns no pending results. The app's own module `OmbrinLatePhoto` does that.
    getPendingResultAsync: async () => null,
  };

  const manipulator = {
    manipulate: (uri: string) => {
      const image = {
        ...PICTURE,
        saveAsync: async ({ format }: { format: string }) => {
          if (platform === 'android' && format === 'jpeg' && !onWhite.has(uri)) {
            onProblem(
              'Transparent parts of the image become black, because the JPEG has no background color',
            );
          }
          const file = `${uri}.${format}`;
          fs.copyFileSync(fileURLToPath(uri), fileURLToPath(file));
          return { ...PICTURE, uri: file };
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
      onWhite.add(copy);
      return copy;
    },
  };

  /**
   * The app's own module `OmbrinLatePhoto`, which returns a photo that was chosen after the system
   * had ended the app.
   */
  const latePhoto = {
    take: async () => {
      if (!fs.existsSync(late)) return null;
      const uri = fs.readFileSync(late, 'utf8');
      fs.rmSync(late);
      return { uri, mimeType: PICTURE.mimeType, fileSize: PICTURE.fileSize };
    },
  };

  const ownModules =
    platform === 'ios'
      ? { OmbrinLatePhoto: { isAlbumOpen: async () => isOpen } }
      : { OmbrinLatePhoto: latePhoto, OmbrinWhiteGround: whiteGround };

  return {
    modules: { ExponentImagePicker: picker, ExpoImageManipulator: manipulator, ...ownModules },
    /** From now on, the system ends the app while the user chooses a photo. */
    endApp: () => {
      endsApp = true;
    },
  };
}
