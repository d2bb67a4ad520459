import { files } from '@/platform/files';
import { createId } from '@/platform/ids';

/*
 * Records refer to an image on this device by its file name in the documents directory, not by its
 * path, because an update of the app can move this directory. Other images are stored as web
 * addresses, or as paths of images in the app's bundle.
 */

/**
 * Matches paths with a segment "..", which could lead to a file outside of the directory. Also
 * matches "%2e%2e", because the system decodes the path when it opens the file.
 */
const PARENT_SEGMENT_PATTERN = /(^|\/|%2f)(\.|%2e){2}($|\/|%2f)/i;

/** Matches paths without any file or folder name, such as "", "./" and "%2e" (an encoded dot). */
const DIRECTORY_ITSELF_PATTERN = /^(\.|\/|%2e|%2f)*$/i;

/**
 * Whether a reference is a web address, a `blob:` URL or a `data:` URL, not a path. Stored
 * references can contain other text before a web address, such as a space.
 */
const isLoadableUrl = (reference: string): boolean => {
  const isPath = /^(file:|\/|\.)/i.test(reference);
  return !isPath && /https?:\/\/|^(blob|data):/.test(reference);
};

/**
 * Returns the complete URI of a stored image, or undefined if the reference is invalid or unsafe.
 * Do not pass the `file://` URI of a picked image, because this function looks for all such files
 * in the documents directory.
 */
export function resolveImageUri(reference: string | null | undefined): string | undefined {
  if (!reference) return undefined;
  if (isLoadableUrl(reference)) return reference;
  if (PARENT_SEGMENT_PATTERN.test(reference)) return undefined;
  if (files.isPackagedAsset(reference)) return reference;
  // Early versions of the app stored the complete `file://` URI. Its directory may have moved since
  // then, so use only the file name.
  const name = reference.includes('file://')
    ? reference.slice(reference.lastIndexOf('/') + 1)
    : reference;
  // Callers delete the files of removed images, but must never delete the whole directory.
  if (DIRECTORY_ITSELF_PATTERN.test(name)) return undefined;
  return files.toLoadableUri(files.documentsDirectory + name);
}

/**
 * Resolves to whether the file of a stored image exists. Use this only for images on the device.
 */
export async function checkLocalImage(reference: string): Promise<boolean> {
  const uri = resolveImageUri(reference);
  if (!uri) return false;
  try {
    return (await files.getInfo(uri)).exists;
  } catch {
    return false;
  }
}

/** Copies an image into the documents directory, and resolves to the file name to store. */
export async function saveToLocalFile(sourceUri: string): Promise<string> {
  const name = `${createId()}.jpg`;
  await files.copy(sourceUri, files.documentsDirectory + name);
  return name;
}
