/** Phones have the app's pictures with them. */
export const useArePicturesReady = (_pictures: readonly (number | undefined)[]): boolean => true;
