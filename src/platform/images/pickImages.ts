import { launchImageLibraryAsync } from 'expo-image-picker';
import { Platform } from 'react-native';
import { pickPhotoUnlessPreviousIsLoading } from '../late-photo';
import type { PickedImage, PickImagesOptions } from './types';

/**
 * The delay after the picker has resolved. On iPhones, the album is still closing at this time, and
 * no modal can open until it is closed.
 */
const ALBUM_CLOSE_DELAY_MS = Platform.OS === 'ios' ? 500 : 0;

/**
 * Lets the user pick images from the album. Resolves to an empty list if the user picks nothing, or
 * if iOS is still downloading an earlier photo. The app already shows a loading message then.
 *
 * `quality` applies only to cropped images, because encoding whole photos again uses a lot of
 * memory and can make the files several times larger.
 */
export async function pickImages({
  limit = 1,
  crop = false,
  aspect,
  quality = 1,
}: PickImagesOptions = {}): Promise<PickedImage[]> {
  const assets = await pickPhotoUnlessPreviousIsLoading(async () => {
    const result = await launchImageLibraryAsync({
      mediaTypes: ['images'],
      allowsMultipleSelection: limit > 1,
      selectionLimit: limit,
      allowsEditing: crop,
      aspect,
      quality: crop ? quality : 1,
      exif: false,
      base64: false,
    });
    return result.assets ?? undefined;
  });
  if (ALBUM_CLOSE_DELAY_MS > 0) {
    await new Promise((resolve) => setTimeout(resolve, ALBUM_CLOSE_DELAY_MS));
  }
  return (assets ?? []).slice(0, limit).map((asset) => ({
    uri: asset.uri,
    width: asset.width,
    height: asset.height,
    mimeType: asset.mimeType,
    fileName: asset.fileName ?? undefined,
    fileSize: asset.fileSize,
  }));
}
