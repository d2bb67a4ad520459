import { Image } from 'expo-image';

/** Where the device keeps a web picture that the app has shown, or its own address. */
export async function getNearestAddress(address: string): Promise<string> {
  const file = await Image.getCachePathAsync(address).catch(() => null);
  return file ? `file://${file}` : address;
}
