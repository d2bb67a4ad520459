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

/** Whether the last photo has not arrived yet, so that `pickUnlessBusy` must not open the album again. */
let isPicking = false;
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
export async function pickUnlessBusy<T>(pick: () => Promise<T>): Promise<T | undefined> {
  if (isPicking) return undefined;
  const photo = pick();
  isPicking = true;
  void waitForPhoto(photo).finally(() => {
    isPicking = false;
  });
  return photo;
}

/** Resolves to whether a promise settles within a time. A rejection counts, too. Never rejects. */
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
  const result = await waitForAlbum(photo);
  if (result !== 'closed') return;
  const hasArrived = await settlesWithin(photo, ALBUM_CHECK_INTERVAL_MS);
  if (hasArrived) return;
  const hideLoading = showLoading();
  await settlesWithin(photo, DOWNLOAD_TIMEOUT_MS);
  hideLoading();
}

/** Waits until the photo arrives or the album closes, and resolves to what has happened. */
async function waitForAlbum(photo: Promise<unknown>): Promise<'arrived' | 'closed' | 'notOpened'> {
  let hasOpened = false;
  for (;;) {
    const hasArrived = await settlesWithin(photo, ALBUM_CHECK_INTERVAL_MS);
    if (hasArrived) return 'arrived';
    const isOpen = await nativeAlbum?.isAlbumOpen().catch(() => false);
    if (!isOpen) return hasOpened ? 'closed' : 'notOpened';
    hasOpened = true;
  }
}
