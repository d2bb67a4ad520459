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
    // The type says that metadata was removed, which is also true of the copy.
    return path as Uri;
  } catch {
    // Without a copy, the image can still be sent now.
    return uri;
  }
}

/** Call it when the image is uploaded or refused. */
export const deleteImageCopy = (messageId: string): Promise<void> =>
  files.delete(getPath(messageId)).catch(() => undefined);
