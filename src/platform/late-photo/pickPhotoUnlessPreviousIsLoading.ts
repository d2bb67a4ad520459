/**
 * Only iPhones need to check whether an earlier photo is still being downloaded, so this version
 * just calls `pick`.
 */
export const pickPhotoUnlessPreviousIsLoading = <T>(
  pick: () => Promise<T | undefined>,
): Promise<T | undefined> => pick();
