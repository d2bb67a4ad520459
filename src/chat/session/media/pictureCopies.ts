import { files } from '@/platform/files';

const getPath = (messageId: string): string => `${files.cacheDirectory}picture-${messageId}.jpg`;

/**
 * Copies the picture of a message to where it outlasts the page, so that it can be sent again
 * after a reload. Answers where it is.
 */
export async function keepPicture<Uri extends string>(messageId: string, uri: Uri): Promise<Uri> {
  const path = getPath(messageId);
  try {
    await files.copy(uri, path);
    // What is true of a picture is true of its copy.
    return path as Uri;
  } catch {
    // Without room for a copy the picture can still be sent now.
    return uri;
  }
}

/** For a picture that the storage has, or that may not be sent. */
export const dropPicture = (messageId: string): Promise<void> =>
  files.delete(getPath(messageId)).catch(() => undefined);
