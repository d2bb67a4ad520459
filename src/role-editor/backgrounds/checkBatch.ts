import { getAssetFileBytes } from '@/core/media';
import { checkImage } from '@/core/uploads';

/** A file of exactly this size is too large. */
const TOO_LARGE_BYTES = 5 * 1024 * 1024;

/** What cannot be measured passes. */
export async function isTooLarge(picture: { uri: string; fileSize?: number }): Promise<boolean> {
  return ((await getAssetFileBytes(picture)) ?? 0) >= TOO_LARGE_BYTES;
}

/** Uploads the pictures one after another and answers the addresses of those that may be used. */
export async function checkBatch(
  uris: string[],
): Promise<{ accepted: string[]; hasTooLarge: boolean }> {
  const accepted: string[] = [];
  let hasTooLarge = false;
  for (const uri of uris) {
    if (await isTooLarge({ uri })) {
      hasTooLarge = true;
      continue;
    }
    const { success, imageUrl } = await checkImage(uri);
    if (success && imageUrl) accepted.push(imageUrl);
  }
  return { accepted, hasTooLarge };
}
