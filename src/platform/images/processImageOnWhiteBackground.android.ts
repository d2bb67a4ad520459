import { requireOptionalNativeModule } from 'expo';
import { files } from '../files';

const nativeImageTools = requireOptionalNativeModule<{
  putOnWhite(uri: string): Promise<string | null>;
}>('OmbrinWhiteGround');

/**
 * Calls `processImage` with a copy of the image that has a white background, because Android fills
 * transparent areas of a JPEG with black. If the copy cannot be created, for example because the
 * storage is full, passes the original: a black background is better than no image.
 */
export async function processImageOnWhiteBackground<Result>(
  uri: string,
  processImage: (uri: string) => Promise<Result>,
): Promise<Result> {
  const copyUri = await nativeImageTools?.putOnWhite(uri).catch(() => null);
  if (!copyUri) return processImage(uri);
  try {
    return await processImage(copyUri);
  } finally {
    // Ignore a failure, because the system deletes temporary files later.
    files.delete(copyUri).catch(() => undefined);
  }
}
