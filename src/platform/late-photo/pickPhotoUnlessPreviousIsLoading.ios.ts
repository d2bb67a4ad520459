import { requireOptionalNativeModule } from 'expo';

const nativePhotoAlbumModule = requireOptionalNativeModule<{ isAlbumOpen(): Promise<boolean> }>(
  'OmbrinLatePhoto',
);

/**
 * How often to check whether the user has closed the photo album. If the album is not open at the
 * first check, it could not be opened.
 */
const ALBUM_STILL_OPEN_CHECK_INTERVAL_MS = 500;
/**
 * How long the app waits for the picked photo after the album has closed. If the photo takes
 * longer, iOS is downloading the photo, and the app shows a loading message.
 */
const LOCAL_PHOTO_TIMEOUT_MS = 500;
/** The timeout for a download. After this time, the user can open the album again. */
const DOWNLOAD_TIMEOUT_MS = 60_000;

/**
 * Whether a picked photo has not arrived yet, for example because iOS is downloading it from
 * iCloud. The album cannot be opened again in the meantime.
 */
let isWaitingForPhoto = false;
let showLoading: (() => () => void) | undefined;

/**
 * Sets the function that shows the user that a photo is being downloaded. That function must return
 * a callback, which hides the message when the download ends.
 */
export const setPhotoDownloadIndicator = (show: () => () => void): void => {
  showLoading = show;
};

/**
 * Opens the album with `pick`, and resolves to its result. While iOS is still downloading the
 * previous photo, resolves to undefined without opening the album. After a minute, the user can
 * open the album again, even if the photo has not arrived.
 */
export async function pickPhotoUnlessPreviousIsLoading<T>(
  pick: () => Promise<T>,
): Promise<T | undefined> {
  if (isWaitingForPhoto) return undefined;
  const photo = pick();
  isWaitingForPhoto = true;
  void waitForPhoto(photo).finally(() => {
    isWaitingForPhoto = false;
  });
  return photo;
}

/** Resolves to true if a promise resolves or rejects in time, and to false after the timeout. */
const settlesWithin = (promise: Promise<unknown>, timeoutMs: number): Promise<boolean> =>
  Promise.race([
    promise.then(
      () => true,
      () => true,
    ),
    new Promise<boolean>((resolve) => setTimeout(resolve, timeoutMs, false)),
  ]);

/**
 * Waits until the chosen photo has arrived, or until a timeout. Shows a loading message while iOS
 * downloads the photo. Does not wait if the album could not be opened.
 */
async function waitForPhoto(photo: Promise<unknown>): Promise<void> {
  const isPhotoPending = await hasAlbumClosedBeforePhotoArrived(photo);
  if (!isPhotoPending) return;
  const hasArrived = await settlesWithin(photo, LOCAL_PHOTO_TIMEOUT_MS);
  if (hasArrived) return;
  const hideLoading = showLoading?.();
  await settlesWithin(photo, DOWNLOAD_TIMEOUT_MS);
  hideLoading?.();
}

/**
 * Waits until the album closes or the photo arrives. Resolves to true only if the album has closed
 * first, which means that iOS may still be downloading the photo.
 */
async function hasAlbumClosedBeforePhotoArrived(photo: Promise<unknown>): Promise<boolean> {
  let hasOpened = false;
  for (;;) {
    const hasEnded = await settlesWithin(photo, ALBUM_STILL_OPEN_CHECK_INTERVAL_MS);
    if (hasEnded) return false;
    const isOpen = await nativePhotoAlbumModule?.isAlbumOpen().catch(() => false);
    if (!isOpen) return hasOpened;
    hasOpened = true;
  }
}
