import { i18n } from '@/core/i18n';
import { NOT_A_PICTURE, processImage, redrawPhoto } from '@/core/media';
import { files } from '@/platform/files';
import { releaseImage, type DrawnPicture } from '@/platform/images';
import { toast } from '@/platform/toast';

/** Like the pictures of a letter: smaller, and still sharp on a phone. */
const PICTURE_SIZE = { compressThresholdMB: 1, maxWidth: 1920, compressQuality: 0.5 };

/**
 * Draws a picture of the user anew, as others may have it: of bounded size, and without what the
 * camera wrote into the file, such as the place. Whoever calls it gives it back with `releaseImage`.
 */
export async function drawPicture(picture: string): Promise<DrawnPicture> {
  // A browser finds no stored file by its path.
  const uri = files.toLoadableUri(picture);
  const processed = await processImage(uri, PICTURE_SIZE);
  if (!processed.success) {
    toast.error(i18n.t(processed.error));
    throw new Error(processed.error);
  }
  if (processed.wasCompressed) return processed.uri;
  const redrawn = await redrawPhoto(uri).catch(() => {
    throw new Error(NOT_A_PICTURE);
  });
  return redrawn.uri;
}

/**
 * Sends a picture as it may leave the device. What lies here can still be the file of the camera: the
 * app may have ended before it was drawn anew.
 */
export async function withDrawn<Reply>(
  uri: string,
  send: (drawn: DrawnPicture) => Promise<Reply>,
): Promise<Reply> {
  const drawn = await drawPicture(uri);
  return send(drawn).finally(() => releaseImage(drawn));
}
