import { requireOptionalNativeModule } from 'expo';

/** Null in older builds, which lack the module. The album then counts as closed. */
const nativePhotoAlbumModule = requireOptionalNativeModule<{ isAlbumOpen(): Promise<boolean> }>(
  'OmbrinLatePhoto',
);

/** How often to check whether the user has closed the photo album. */
const ALBUM_CHECK_INTERVAL_MS = 500;
/**
 * How long the app waits for the picked photo after the album has closed. If the photo takes
 * longer, iOS is downloading the photo, and the app shows a loading message.
 */
const LOCAL_PHOTO_TIMEOUT_MS = 500;
/** The timeout for a download. After this time, the user can open the album again. */
const DOWNLOAD_TIMEOUT_MS = 60_000;

export interface PhotoDownloadIndicator {
  show(): void;
  hide(): void;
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
 * Waits until the album closes or `photo` settles. Resolves to:
 * - "ended": `photo` has settled.
 * - "closed": the album has closed, but the picked photo has not arrived yet.
 * - "notOpened": the album could not be opened, or this build cannot check whether it is open.
 */
async function waitUntilAlbumCloses(
  photo: Promise<unknown>,
): Promise<'ended' | 'closed' | 'notOpened'> {
  let hasOpened = false;
  for (;;) {
    const hasEnded = await settlesWithin(photo, ALBUM_CHECK_INTERVAL_MS);
    if (hasEnded) return 'ended';
    // iOS opens the album before it runs the first check, because both use the same thread. So if
    // the album is closed at the first check, opening the album has failed.
    const isOpen = await nativePhotoAlbumModule?.isAlbumOpen().catch(() => false);
    if (!isOpen) return hasOpened ? 'closed' : 'notOpened';
    hasOpened = true;
  }
}

/**
 * Waits until a photo from the album has arrived, or until the timeout. Shows the indicator while
 * iOS downloads the photo, for example from iCloud. Does not wait if the album could not be opened.
 */
export async function waitForPickedPhoto(
  photo: Promise<unknown>,
  indicator: PhotoDownloadIndicator | undefined,
): Promise<void> {
  const albumResult = await waitUntilAlbumCloses(photo);
  if (albumResult !== 'closed') return;
  const isLocalPhoto = await settlesWithin(photo, LOCAL_PHOTO_TIMEOUT_MS);
  if (isLocalPhoto) return;
  indicator?.show();
  await settlesWithin(photo, DOWNLOAD_TIMEOUT_MS);
  indicator?.hide();
}
