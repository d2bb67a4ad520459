import { requireOptionalNativeModule } from 'expo';

const nativeAlbum = requireOptionalNativeModule<{ isAlbumOpen(): Promise<boolean> }>(
  'OmbrinLatePhoto',
);

/**
 * How often to check whether the album is still open. After the album has closed, the photo
 * normally arrives within the same time. Otherwise, it is being downloaded from iCloud.
 */
const ALBUM_CHECK_INTERVAL_MS = 500;
/** The timeout for the arrival of a photo. After this time, the user can open the album again. */
const DOWNLOAD_TIMEOUT_MS = 60_000;

/**
 * Whether the app still waits for a picked photo. After the album has closed, iOS may still
 * download the photo from iCloud. Until the photo arrives, `pickUnlessPhotoPending` does not open the album
 * again.
 */
let isWaitingForPhoto = false;
let showLoading = (): (() => void) => () => undefined;

/**
 * Sets the function that shows the user that a photo is being downloaded. That function must return
 * a callback, which hides the message when the download ends.
 */
export const onPhotoDownload = (show: () => () => void): void => {
  showLoading = show;
};

/**
 * Opens the album with `pick`. If the previous photo has not arrived yet, resolves to undefined
 * without opening the album.
 */
export async function pickUnlessPhotoPending<T>(pick: () => Promise<T>): Promise<T | undefined> {
  if (isWaitingForPhoto) return undefined;
  const photo = pick();
  isWaitingForPhoto = true;
  void waitForPhoto(photo).finally(() => {
    isWaitingForPhoto = false;
  });
  return photo;
}

/** Resolves to whether a promise resolves or rejects within the given time. Never rejects. */
const settlesWithin = (promise: Promise<unknown>, timeMs: number): Promise<boolean> =>
  Promise.race([
    promise.then(
      () => true,
      () => true,
    ),
    new Promise<boolean>((resolve) => setTimeout(resolve, timeMs, false)),
  ]);

/**
 * Resolves when the user may open the album again: when the photo has arrived or `pick` has failed,
 * after a timeout, or if the album has not opened at all. Shows the user if the photo is being
 * downloaded.
 */
async function waitForPhoto(photo: Promise<unknown>): Promise<void> {
  const hasClosedEarly = await doesAlbumCloseBeforePhoto(photo);
  if (!hasClosedEarly) return;
  const hasArrived = await settlesWithin(photo, ALBUM_CHECK_INTERVAL_MS);
  if (hasArrived) return;
  const hideLoading = showLoading();
  await settlesWithin(photo, DOWNLOAD_TIMEOUT_MS);
  hideLoading();
}

/**
 * Waits until the photo arrives or the album closes. Resolves to whether the album closed first.
 * Resolves to false if the album has not opened at all.
 */
async function doesAlbumCloseBeforePhoto(photo: Promise<unknown>): Promise<boolean> {
  let hasOpened = false;
  for (;;) {
    const hasArrived = await settlesWithin(photo, ALBUM_CHECK_INTERVAL_MS);
    if (hasArrived) return false;
    const isOpen = await nativeAlbum?.isAlbumOpen().catch(() => false);
    if (!isOpen) return hasOpened;
    hasOpened = true;
  }
}
