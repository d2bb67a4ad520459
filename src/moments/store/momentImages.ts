import { resolveImageUri } from '@/core/media';
import { atomStore, momentDraftAtom, momentsAtom } from '@/core/state';
import { QINIU_URLS } from '@/core/uploads/storedObjects';
import { files } from '@/platform/files';

/*
 * The image of a draft or moment is stored in one of two forms:
 * - the name of a local file, such as "snow.jpg", before the image is uploaded
 * - the URL of the uploaded image, usually with its size, as in "https://…/snow.jpg#1600x1200"
 */

export const isWebUrl = (image: string): boolean => /^https?:/i.test(image);

const removeSizeFromUrl = (image: string): string => image.replace(/#\d+x\d+$/, '');

/** Returns the URI of an image that is stored as a local file name or as a web address. */
export const getMomentImageUri = (image?: string | null): string | undefined =>
  image ? resolveImageUri(removeSizeFromUrl(image)) : undefined;

/** Returns the server's key of an uploaded image. Undefined if the image was never uploaded. */
export function getUploadedImageKey(image?: string | null): string | undefined {
  if (!image?.startsWith(QINIU_URLS)) return undefined;
  return removeSizeFromUrl(image).slice(QINIU_URLS.length);
}

/** Deletes an image's local file, unless a moment uses it. Does nothing for uploaded images. */
export function deleteMomentImageIfUnused(image?: string | null): void {
  if (!image || isWebUrl(image)) return;
  const isUsed = atomStore.get(momentsAtom).some((moment) => moment.image === image);
  const uri = getMomentImageUri(image);
  if (isUsed || !uri) return;
  // Ignore a failure, for example if the file is already deleted.
  files.delete(uri).catch(() => undefined);
}

export const deleteDraftImage = (): void =>
  deleteMomentImageIfUnused(atomStore.get(momentDraftAtom)?.image);
