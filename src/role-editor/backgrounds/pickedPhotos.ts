import { atomStore, pickedPhotosAtom } from '@/core/state';

/*
 * The photos that the user adds to a role's backgrounds go through two screens:
 * 1. The screen with the backgrounds lets the user pick photos, and calls `setPhotosForPreviewScreen`.
 * 2. The photo picker's screen shows the photos of `getPhotosForPreviewScreen`. When the user has cropped
 *    and removed photos, it calls `queuePhotosToUpload`.
 * 3. The screen with the backgrounds uploads the photos of `dequeuePhotosToUpload`.
 */

export const setPhotosForPreviewScreen = (uris: string[]): void =>
  atomStore.set(pickedPhotosAtom, { status: 'preview', uris });

/** Returns an empty list if the photo picker was opened by its URL, without photos. */
export function getPhotosForPreviewScreen(): string[] {
  const picked = atomStore.get(pickedPhotosAtom);
  return picked?.status === 'preview' ? picked.uris : [];
}

/**
 * Stores the photos that the user has chosen for the upload. The list is empty if the user has
 * removed all photos or cancelled.
 */
export const queuePhotosToUpload = (uris: string[]): void =>
  atomStore.set(pickedPhotosAtom, uris.length > 0 ? { status: 'done', uris } : null);

/** Returns the photos to upload, and clears the store, so that each photo is uploaded once. */
export function dequeuePhotosToUpload(): string[] {
  const picked = atomStore.get(pickedPhotosAtom);
  if (picked?.status !== 'done') return [];
  discardPickedPhotos();
  return picked.uris;
}

export const discardPickedPhotos = (): void => atomStore.set(pickedPhotosAtom, null);
