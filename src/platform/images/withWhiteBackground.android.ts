import { requireOptionalNativeModule } from 'expo';
import { files } from '../files';

const nativeImageTools = requireOptionalNativeModule<{
  putOnWhite(uri: string): Promise<string | null>;
}>('OmbrinWhiteGround');

/**
 * Calls `draw` with a copy of the image that has a white background, because Android fills
 * transparent areas of a JPEG with black. If the copy cannot be created, for example because the
 * storage is full, passes the original: a black background is better than no image.
 */
export async function withWhiteBackground<Result>(
  uri: string,
  draw: (uri: string) => Promise<Result>,
): Promise<Result> {
  const copyUri = await nativeImageTools?.putOnWhite(uri).catch(() => null);
  if (!copyUri) return draw(uri);
  try {
    return await draw(copyUri);
  } finally {
    // Ignore a failure, because the system deletes temporary files later.
    files.delete(copyUri).catch(() => undefined);
  }
}
