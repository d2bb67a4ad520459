let scale: number | undefined;

/** Returns the factor by which the user has enlarged texts in the browser's settings. */
export const getTextScale = (): number =>
  (scale ??= parseFloat(getComputedStyle(document.documentElement).fontSize) / 16);
