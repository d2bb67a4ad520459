import { captureRef } from 'react-native-view-shot';
import type { MetadataFreeImageUri } from '../images/redrawnImage';
import type { CaptureOptions } from './types';

/**
 * Captures a square view, which must only contain images, as a JPEG in a temporary file. Returns the
 * URI of the file.
 */
export async function captureViewAsJpeg({
  view,
  quality,
}: CaptureOptions): Promise<MetadataFreeImageUri> {
  const file = await captureRef(view, { format: 'jpg', quality, result: 'tmpfile' });
  // On iPhones, the result is a path, so add the scheme to get a URI.
  return (file.startsWith('/') ? `file://${file}` : file) as MetadataFreeImageUri;
}

export type * from './types';
