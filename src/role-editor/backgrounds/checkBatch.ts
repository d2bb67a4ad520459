import { getAssetFileBytes, redrawPhoto } from '@/core/media';
import { checkImage } from '@/core/uploads';
import { releaseImage } from '@/platform/images';

/** A file of exactly this size is too large. */
const TOO_LARGE_BYTES = 5 * 1024 * 1024;

/** What cannot be measured passes. */
export async function isTooLarge(picture: { uri: string; fileSize?: number }): Promise<boolean> {
  return ((await getAssetFileBytes(picture)) ?? 0) >= TOO_LARGE_BYTES;
}

interface CheckedBatch {
  /** Where those are that may be used. */
  accepted: string[];
  hasTooLarge: boolean;
  hasUnreadable: boolean;
}

/** Uploads the pictures one after another, each drawn anew. */
export async function checkBatch(uris: string[]): Promise<CheckedBatch> {
  const batch: CheckedBatch = { accepted: [], hasTooLarge: false, hasUnreadable: false };
  for (const uri of uris) {
    if (await isTooLarge({ uri })) {
      batch.hasTooLarge = true;
      continue;
    }
    const photo = await redrawPhoto(uri).catch(() => undefined);
    if (!photo) {
      batch.hasUnreadable = true;
      continue;
    }
    try {
      const { success, imageUrl } = await checkImage(photo.uri);
      if (success && imageUrl) batch.accepted.push(imageUrl);
    } finally {
      releaseImage(photo.uri);
    }
  }
  return batch;
}
