import { redrawPhoto } from '@/core/media';
import { releaseImage } from '@/platform/images';
import { keepMomentPicture } from '../store';

/** Draws a picked photo anew and answers the name under which the app keeps it. */
export async function keepPhoto(uri: string): Promise<string> {
  const photo = await redrawPhoto(uri);
  try {
    return await keepMomentPicture(photo.uri);
  } finally {
    releaseImage(photo.uri);
  }
}
