import { requireOptionalNativeModule } from 'expo';

const nativeAlbum = requireOptionalNativeModule<{ isAlbumOpen(): Promise<boolean> }>(
  'OmbrinLatePhoto',
);

/**
 * How often to check whether the album is still open. If no photo has arrived this long after the
 * album has closed, the photo is being downloaded from iCloud.
 */
const CHECK_INTERVAL_MS = 500;
/** The timeout for the arrival of a photo. After this time, the user can open the album again. */
const DOWNLOAD_TIMEOUT_MS = 60_000;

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
export async function pickOnce<T>(pick: () => Promise<T>): Promise<T | undefined> {
  if (isPicking) return undefined;
  const photo = pick();
  void waitForPhoto(photo);
  return photo;
}

/**
 * Waits until the photo arrives, and shows the user if it is being downloaded. `isPicking` stays
 * true until the photo arrives. Never rejects.
 */
async function waitForPhoto(photo: Promise<unknown>): Promise<void> {
  const settled = photo.then(
    () => true,
    () => true,
  );
  const settlesWithin = (ms: number): Promise<boolean> =>
    Promise.race([settled, new Promise<boolean>((resolve) => setTimeout(resolve, ms, false))]);

  isPicking = true;
  try {
    const hasOpened = await waitUntilAlbumCloses(settlesWithin);
    if (!hasOpened) return;
    const hasArrived = await settlesWithin(CHECK_INTERVAL_MS);
    if (hasArrived) return;
    const hideLoading = showLoading();
    await settlesWithin(DOWNLOAD_TIMEOUT_MS);
    hideLoading();
  } finally {
    isPicking = false;
  }
}

/**
 * Resolves when the album has closed or the photo has arrived. The result tells whether the album
 * was open.
 */
async function waitUntilAlbumCloses(
  settlesWithin: (ms: number) => Promise<boolean>,
): Promise<boolean> {
  let hasOpened = false;
  for (;;) {
    const hasSettled = await settlesWithin(CHECK_INTERVAL_MS);
    if (hasSettled) return hasOpened;
    const isOpen = await nativeAlbum?.isAlbumOpen().catch(() => false);
    if (!isOpen) return hasOpened;
    hasOpened = true;
  }
}
