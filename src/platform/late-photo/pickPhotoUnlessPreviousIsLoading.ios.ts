import { waitForPickedPhoto, type PhotoDownloadIndicator } from './waitForPickedPhoto';

let downloadIndicator: PhotoDownloadIndicator | undefined;

/** Sets the indicator that is shown while iOS downloads a picked photo. */
export const setPhotoDownloadIndicator = (indicator: PhotoDownloadIndicator): void => {
  downloadIndicator = indicator;
};

/** Whether the album is open, or has closed but its photo has not arrived yet. */
let isWaitingForPhoto = false;

/** The sequence number of the latest attempt to pick a photo. */
let lastPick = 0;
/** The sequence number of the latest attempt that has returned a photo. */
let lastPickWithPhoto = 0;

/**
 * Opens the album with `pick`, and resolves to the picked photo, or to undefined if the user picks
 * nothing. While iOS downloads an earlier photo, does not open the album and resolves to undefined.
 *
 * After a minute of downloading, the user can pick another photo. If the new photo arrives first,
 * the earlier call resolves to undefined.
 */
export async function pickPhotoUnlessPreviousIsLoading<T>(
  pick: () => Promise<T | undefined>,
): Promise<T | undefined> {
  if (isWaitingForPhoto) return undefined;
  lastPick += 1;
  const thisPick = lastPick;
  const picking = pick();
  isWaitingForPhoto = true;
  void waitForPickedPhoto(picking, downloadIndicator).finally(() => {
    isWaitingForPhoto = false;
  });

  const photo = await picking;
  const wasReplaced = thisPick < lastPickWithPhoto;
  if (photo === undefined || wasReplaced) return undefined;
  lastPickWithPhoto = thisPick;
  return photo;
}
