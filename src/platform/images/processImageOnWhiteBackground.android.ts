import { requireOptionalNativeModule } from 'expo';
import { files } from '../files';

const nativeImageTools = requireOptionalNativeModule<{
  putOnWhite(uri: string): Promise<string | null>;
}>('OmbrinWhiteGround');

/**
 * Puts a transparent image on a white background before calling `processImage`, because Android
 * turns transparent areas black when it creates a JPEG. If this fails, passes the original image.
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
