import { launchImageLibraryAsync } from 'expo-image-picker';
import { Platform } from 'react-native';
import { chooseOnce } from '../late-photo';
import type { PickedImage, PickOptions } from './types';

/** An iPhone answers while its library still slides away, and shows no dialog until it has gone. */
const LEAVING_MS = Platform.OS === 'ios' ? 500 : 0;

/**
 * Opens the device's picture library; an empty list means that the user chose nothing. A picture comes
 * as its file is, unless it is cropped. The library would draw it anew, as the app does later: that
 * takes the memory of a whole photo and makes its file several times as large.
 */
export async function pickImages({
  limit = 1,
  crop = false,
  aspect,
  quality = 1,
}: PickOptions = {}): Promise<PickedImage[]> {
  const choice = await chooseOnce(() =>
    launchImageLibraryAsync({
      mediaTypes: ['images'],
      allowsMultipleSelection: limit > 1,
      selectionLimit: limit,
      allowsEditing: crop,
      aspect,
      quality: crop ? quality : 1,
      exif: false,
      base64: false,
    }),
  );
  if (LEAVING_MS > 0) await new Promise((resolve) => setTimeout(resolve, LEAVING_MS));
  return (choice?.assets ?? []).slice(0, limit).map((asset) => ({
    uri: asset.uri,
    width: asset.width,
    height: asset.height,
    mimeType: asset.mimeType,
    fileName: asset.fileName ?? undefined,
    fileSize: asset.fileSize,
  }));
}
