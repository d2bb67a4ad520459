import { Image } from 'expo-image';

/** Returns the local URI of a remote image if the image is in the cache, otherwise its URL. */
export async function getCachedImageUri(imageUrl: string): Promise<string> {
  const path = await Image.getCachePathAsync(imageUrl).catch(() => null);
  return path ? `file://${path}` : imageUrl;
}
