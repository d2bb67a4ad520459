import { files } from '@/platform/files';
import { createId } from '@/platform/ids';

const decode = (text: string): string => {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
};

/** Whether a relative path climbs out of the directory that it starts in. */
function climbsOut(path: string): boolean {
  let depth = 0;
  // Whoever opens the file decodes its address, so "%2e%2e" counts as "..".
  for (const segment of decode(path).split('/')) {
    if (segment === '..') depth -= 1;
    else if (segment !== '' && segment !== '.') depth += 1;
    if (depth < 0) return true;
  }
  return depth === 0;
}

const isRemote = (reference: string): boolean =>
  /https?:\/\//.test(reference) && !/^(file:|\/|\.)/i.test(reference);

const isPackaged = (reference: string): boolean =>
  files.isPackagedAsset(reference) && !decode(reference).split('/').includes('..');

/**
 * The address of a stored picture reference. Records hold bare file names, as the documents
 * directory moves when the app is updated; of an older full path only the name counts.
 */
export function getLocalFilePrefix(reference: string | null | undefined): string | undefined {
  if (!reference) return undefined;
  if (isRemote(reference) || isPackaged(reference)) return reference;
  const name = reference.includes('file://')
    ? reference.slice(reference.lastIndexOf('/') + 1)
    : reference;
  if (climbsOut(name)) return undefined;
  return files.toLoadableUri(files.documentsDirectory + name);
}

export async function checkLocalImage(reference: string): Promise<boolean> {
  const uri = getLocalFilePrefix(reference);
  if (!uri) return false;
  try {
    return (await files.getInfo(uri)).exists;
  } catch {
    return false;
  }
}

/** Copies a picture into the documents directory and answers the name to store. */
export async function saveToLocalFile(from: string): Promise<string> {
  const name = `${createId()}.jpg`;
  await files.copy(from, files.documentsDirectory + name);
  return name;
}
