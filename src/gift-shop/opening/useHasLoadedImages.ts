/** Always true on phones, where the images are part of the app. */
export const useHasLoadedImages = (_images: readonly (number | undefined)[]): boolean => true;
