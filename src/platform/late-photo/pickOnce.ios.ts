import { requireOptionalNativeModule } from 'expo';

const native = requireOptionalNativeModule<{ isAlbumOpen(): Promise<boolean> }>('OmbrinLatePhoto');

/**
 * How often to check whether the album is open. After it has closed, a photo that is stored on the
 * phone arrives within this time; others are being downloaded from iCloud.
 */
const CHECK_INTERVAL_MS = 500;
/** After this time, the user can pick another photo even if the first has not arrived. */
const DOWNLOAD_TIMEOUT_MS = 60_000;

let isPicking = false;
let showLoading = (): (() => void) => () => undefined;

/**
 * Sets the function that is called when the album has closed and its photo is still being
 * downloaded. It returns a function that is called at the end of the download.
 */
export const onPhotoDownload = (show: () => () => void): void => {
  showLoading = show;
};

/**
 * Opens the album with `pick`. Resolves to undefined, without opening it, if the previous photo is
 * still being picked or downloaded.
 */
export async function pickOnce<T>(pick: () => Promise<T>): Promise<T | undefined> {
  if (isPicking) return undefined;
  const photo = pick();
  void followPick(photo);
  return photo;
}

/** Keeps `isPicking` true until the photo arrives, and shows a download. Never rejects. */
async function followPick(photo: Promise<unknown>): Promise<void> {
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
 * Resolves when the album has closed, or the user's choice has arrived. Returns whether the album was
 * open at all.
 */
async function waitUntilAlbumCloses(
  settlesWithin: (ms: number) => Promise<boolean>,
): Promise<boolean> {
  let hasOpened = false;
  for (;;) {
    const hasSettled = await settlesWithin(CHECK_INTERVAL_MS);
    if (hasSettled) return hasOpened;
    const isOpen = await native?.isAlbumOpen().catch(() => false);
    if (!isOpen) return hasOpened;
    hasOpened = true;
  }
}
