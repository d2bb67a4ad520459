import { files } from '@/platform/files';
import { createId } from '@/platform/ids';

const decodeUriOrKeep = (text: string): string => {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
};

/**
 * Whether a relative path, such as "../a.jpg", leads out of the documents directory. Also true for
 * the directory itself.
 */
function isOutsideDocumentsDirectory(path: string): boolean {
  let depth = 0;
  // Decode the path first, because "%2e%2e" also means ".." when the file is opened.
  for (const segment of decodeUriOrKeep(path).split('/')) {
    if (segment === '..') depth -= 1;
    else if (segment !== '' && segment !== '.') depth += 1;
    if (depth < 0) return true;
  }
  return depth === 0;
}

/**
 * Whether a reference is a URL from which an image can be loaded, not a path:
 * - a web address, such as `https://example.com/a.jpg`. Stored references can contain other text
 *   before the address, such as a space.
 * - `blob:http://localhost/1`, the URL of a file in a browser
 * - `data:image/png;base64,…`, an image in the reference itself
 */
const isLoadableUrl = (reference: string): boolean => {
  const isPath = /^(file:|\/|\.)/i.test(reference);
  return !isPath && /https?:\/\/|^(blob|data):/.test(reference);
};

/**
 * Whether a reference is an image in the app's bundle. Returns false if it contains "..", which
 * could lead to a file outside of the bundle.
 */
const isBundledAsset = (reference: string): boolean =>
  files.isPackagedAsset(reference) && !decodeUriOrKeep(reference).split('/').includes('..');

/**
 * Returns the complete URI from which a stored image can be loaded. `reference` is a URL, an image
 * in the app's bundle, or the name of a file in the documents directory. Returns undefined for a
 * file outside of this directory.
 */
export function getLocalFilePrefix(reference: string | null | undefined): string | undefined {
  if (!reference) return undefined;
  if (isLoadableUrl(reference) || isBundledAsset(reference)) return reference;
  // Some stored references contain a `file://` URI. Use only their file name, because an update of the
  // app can move the documents directory.
  const name = reference.includes('file://')
    ? reference.slice(reference.lastIndexOf('/') + 1)
    : reference;
  if (isOutsideDocumentsDirectory(name)) return undefined;
  return files.toLoadableUri(files.documentsDirectory + name);
}

/** Resolves to whether the file of a stored image exists. */
export async function checkLocalImage(reference: string): Promise<boolean> {
  const uri = getLocalFilePrefix(reference);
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
