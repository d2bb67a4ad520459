import { CryptoDigestAlgorithm, digestStringAsync } from 'expo-crypto';
import { files } from '../files';

/**
 * Downloads a sound into the cache, unless the cache already contains it. Returns the local URI, or
 * the original URL if the server rejects the download.
 */
export async function downloadToCache(url: string): Promise<string> {
  // Add an extension if the URL has none, because iPhones do not play files without an extension.
  const [extension = '.mp3'] = /\.\w+$/.exec(new URL(url).pathname) ?? [];
  const name = await digestStringAsync(CryptoDigestAlgorithm.SHA256, url);
  const file = `${files.cacheDirectory}sound-${name}${extension}`;
  // A file in the cache is always complete, because `files.download` writes only complete files.
  const cached = await files.getInfo(file);
  if (cached.exists) return file;
  const { status } = await files.download(url, file);
  return status === 200 ? file : url;
}
