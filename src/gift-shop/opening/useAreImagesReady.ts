/** Always true on phones, where the images are part of the app. */
export const useAreImagesReady = (_images: readonly (number | undefined)[]): boolean => true;
