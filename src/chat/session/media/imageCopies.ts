import { files } from '@/platform/files';

const getPath = (messageId: string): string => `${files.cacheDirectory}picture-${messageId}.jpg`;

/**
 * Copies a message's image to a file that survives a reload, so that the user can retry then.
 * Resolves to the copy's address, or to the original one if there is no space.
 */
export async function storeImageCopy<Uri extends string>(
  messageId: string,
  uri: Uri,
): Promise<Uri> {
  const path = getPath(messageId);
  try {
    await files.copy(uri, path);
    // The `Uri` type marks images without metadata. A copy of such an image has none, either.
    return path as Uri;
  } catch {
    // Without a copy, the image can still be sent now, but not after a reload.
    return uri;
  }
}

/**
 * Deletes the copy. Called when the image is uploaded or refused. Never rejects: often there is no
 * copy.
 */
export const deleteImageCopy = (messageId: string): Promise<void> =>
  files.delete(getPath(messageId)).catch(() => undefined);
