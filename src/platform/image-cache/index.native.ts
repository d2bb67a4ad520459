import { Image } from 'expo-image';

/** Returns the URI of the local file if a remote image is in the cache, otherwise its URL. */
export async function getCachedImageUri(imageUrl: string): Promise<string> {
  const path = await Image.getCachePathAsync(imageUrl).catch(() => null);
  return path ? `file://${path}` : imageUrl;
}
