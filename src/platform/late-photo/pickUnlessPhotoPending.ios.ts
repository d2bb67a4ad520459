import { requireOptionalNativeModule } from 'expo';

const nativeAlbum = requireOptionalNativeModule<{ isAlbumOpen(): Promise<boolean> }>(
  'OmbrinLatePhoto',
);

/**
 * How often to check whether the album is still open. Also how long to wait for the photo after the
 * album has closed: if it has not arrived by then, iOS is downloading it from iCloud.
 */
const ALBUM_CHECK_INTERVAL_MS = 500;
/** The timeout for the arrival of a photo. After this time, the user can open the album again. */
const DOWNLOAD_TIMEOUT_MS = 60_000;

/**
 * Whether a picked photo has not arrived yet, for example because iOS is downloading it from
 * iCloud. The album cannot be opened again in the meantime.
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
 * Waits until the user may open the album again. Normally, this is when the photo has arrived. The
 * wait also ends if `pick` fails, if the album does not open, or after a timeout. Shows a loading
 * message while iOS downloads the photo.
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
