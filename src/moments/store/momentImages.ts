import { getLocalFilePrefix, saveToLocalFile } from '@/core/media';
import { atomStore, momentDraftAtom, momentsAtom } from '@/core/state';
import { QINIU_URLS } from '@/core/uploads/storedObjects';
import { files } from '@/platform/files';

export const isWebUrl = (image: string): boolean => /^https?:/i.test(image);

/**
 * Copies an image into the app's files, because the picker's file is only temporary. Resolves to
 * the name of the copy. Rejects if the image cannot be stored.
 */
export const saveMomentImage = (uri: string): Promise<string> => saveToLocalFile(uri);

/**
 * Removes the size from the name or URL of an image, such as "#1600x1200" in "snow.jpg#1600x1200".
 */
const removeSizeSuffix = (image?: string | null) => image?.replace(/#\d+x\d+$/, '');

/**
 * Returns the URI from which the app can load a moment's image: the URL of an uploaded image, or
 * the path of a local file.
 */
export const getMomentImageUri = (image?: string | null): string | undefined =>
  getLocalFilePrefix(removeSizeSuffix(image));

/** Returns the server's key of an uploaded image. Undefined if the image was never uploaded. */
export const getUploadedImageKey = (image?: string | null): string | undefined =>
  image?.startsWith(QINIU_URLS) ? removeSizeSuffix(image)?.slice(QINIU_URLS.length) : undefined;

/** Deletes the local file of an image, unless a moment still uses it. */
export function deleteMomentImageIfUnused(name?: string | null): void {
  if (!name || isWebUrl(name)) return;
  if (atomStore.get(momentsAtom).some(({ image }) => image === name)) return;
  const uri = getLocalFilePrefix(name);
  if (uri) files.delete(uri).catch(() => undefined);
}

export const deleteDraftImage = (): void =>
  deleteMomentImageIfUnused(atomStore.get(momentDraftAtom)?.image);
