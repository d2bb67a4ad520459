import { files } from '@/platform/files';
import { getExtension } from './getExtension';

/**
 * Compression can change the format of an image, for example from PNG to JPEG. Returns the target
 * path with the extension of the new format.
 */
function getTargetWithSourceExtension(from: string, target: string): string {
  const extension = getExtension(from);
  if (extension.toLowerCase() === getExtension(target).toLowerCase()) return target;
  return target.replace(/\.(png|jpe?g|gif|webp|heic|heif)$/i, () => extension);
}

/**
 * Replaces an image file with its compressed copy, and resolves to the path to use. If the copy
 * cannot be moved, resolves to the path of the copy.
 */
export async function moveCompressedImageToTarget(from: string, target: string): Promise<string> {
  if (from === target) return target;
  const destination = getTargetWithSourceExtension(from, target);
  if (destination !== target) await files.delete(target).catch(() => undefined);
  try {
    await files.move(from, destination);
    return destination;
  } catch {
    return from;
  }
}
