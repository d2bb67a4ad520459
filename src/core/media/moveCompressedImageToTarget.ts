import { files } from '@/platform/files';
import { getExtension } from './getExtension';

/** The target under the extension of the file that takes its place. */
function getDestination(from: string, target: string): string {
  const extension = getExtension(from);
  if (extension.toLowerCase() === getExtension(target).toLowerCase()) return target;
  return target.replace(/\.(png|jpe?g|gif|webp|heic|heif)$/i, () => extension);
}

/**
 * Puts a compressed picture in the place of the file it was made from and answers the path to
 * use: the compressed file's own one when it cannot be moved.
 */
export async function moveCompressedImageToTarget(from: string, target: string): Promise<string> {
  if (from === target) return target;
  const destination = getDestination(from, target);
  if (destination !== target) await files.delete(target).catch(() => undefined);
  try {
    await files.move(from, destination);
    return destination;
  } catch {
    return from;
  }
}
