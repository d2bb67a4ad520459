import { launchImageLibraryAsync } from 'expo-image-picker';
import type { PickedImage, PickOptions } from './types';

/** Opens the device's picture library; an empty list means that the user chose nothing. */
export async function pickImages({
  limit = 1,
  crop = false,
  aspect,
  quality = 1,
}: PickOptions = {}): Promise<PickedImage[]> {
  const { assets } = await launchImageLibraryAsync({
    mediaTypes: ['images'],
    allowsMultipleSelection: limit > 1,
    selectionLimit: limit,
    allowsEditing: crop,
    aspect,
    quality,
    exif: false,
    base64: false,
  });
  return (assets ?? []).slice(0, limit).map((asset) => ({
    uri: asset.uri,
    width: asset.width,
    height: asset.height,
    mimeType: asset.mimeType,
    fileName: asset.fileName ?? undefined,
    fileSize: asset.fileSize,
  }));
}
