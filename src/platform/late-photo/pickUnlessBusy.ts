/**
 * Calls `pick` directly. Only iPhones need a check, because their album can close before the photo
 * has arrived.
 */
export const pickUnlessBusy = <T>(pick: () => Promise<T>): Promise<T | undefined> => pick();
