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
  /** Whether a dialog of the app is on its way out. */
  isDialogLeaving: () => boolean;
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

/** Where an iPhone may keep its photos: the album goes at once, and the photo comes later. */
export const cloud = { hasPhotos: false };

/** The album has one picture, which is transparent, and what the system does around it. */
export function createAlbum({ platform, folder, isDialogLeaving, onProblem }: AlbumOptions) {
  const late = path.join(folder, 'late-photo');
  let endsApp = false;
  let isOpen = false;
  const onWhite = new Set<string>();

  const picker = {
    launchImageLibraryAsync: async (options: ImagePickerOptions) => {
      if (platform === 'ios' && isDialogLeaving()) {
        onProblem('The album never opens, because a dialog is still going away');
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
        onProblem('The album makes a JPEG of the photo: transparency is lost, and the file grows');
      }
      return { canceled: false, assets: [{ ...PICTURE, uri: takePhoto(folder) }] };
    },
    // Nobody has asked the system for it who could hear the answer.
    getPendingResultAsync: async () => null,
  };

  const manipulator = {
    manipulate: (uri: string) => {
      const image = {
        ...PICTURE,
        saveAsync: async ({ format }: { format: string }) => {
          if (platform === 'android' && format === 'jpeg' && !onWhite.has(uri)) {
            onProblem('What is transparent in a picture becomes black');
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

  /** The app's own: a picture without transparency. */
  const whiteGround = {
    putOnWhite: async (uri: string) => {
      const copy = `${uri}.jpg`;
      fs.copyFileSync(fileURLToPath(uri), fileURLToPath(copy));
      onWhite.add(copy);
      return copy;
    },
  };

  /** The app's own: what was chosen when the app had ended. */
  const latePhoto = {
    take: async () => {
      if (!fs.existsSync(late)) return null;
      const uri = fs.readFileSync(late, 'utf8');
      fs.rmSync(late);
      return { uri, mimeType: PICTURE.mimeType, fileSize: PICTURE.fileSize };
    },
  };

  return {
    modules: {
      ExponentImagePicker: picker,
      ExpoImageManipulator: manipulator,
      ...(platform === 'ios' && { OmbrinLatePhoto: { isAlbumOpen: async () => isOpen } }),
      ...(platform === 'android' && {
        OmbrinLatePhoto: latePhoto,
        OmbrinWhiteGround: whiteGround,
      }),
    },
    /** From now on the system ends the app while its user is in the album. */
    endApp: () => {
      endsApp = true;
    },
  };
}
