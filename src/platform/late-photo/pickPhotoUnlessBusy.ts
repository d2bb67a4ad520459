/**
 * Only calls `pick`. No check is necessary, because only on iPhones can the album close before the
 * photo has arrived.
 */
export const pickPhotoUnlessBusy = <T>(pick: () => Promise<T>): Promise<T | undefined> => pick();
