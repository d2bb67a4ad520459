import { captureRef } from 'react-native-view-shot';
import type { DrawnPicture } from '../images/drawnPicture';
import type { CaptureOptions } from './types';

/** Makes a square view a JPEG in a temporary file and answers where that is. */
export async function captureView({ view, quality }: CaptureOptions): Promise<DrawnPicture> {
  const file = await captureRef(view, { format: 'jpg', quality, result: 'tmpfile' });
  // Phones of Apple answer a bare path.
  return (file.startsWith('/') ? `file://${file}` : file) as DrawnPicture;
}

export type * from './types';
