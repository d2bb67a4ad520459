import { Image } from 'expo-image';

/** Returns the local file of a remote image if it is in the cache, or else the remote address. */
export async function getCachedImageUri(address: string): Promise<string> {
  const path = await Image.getCachePathAsync(address).catch(() => null);
  return path ? `file://${path}` : address;
}
