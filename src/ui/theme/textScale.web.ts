let scale: number | undefined;

/** How much larger than usual the user wants texts, as the page has found it. */
export const getTextScale = (): number =>
  (scale ??= parseFloat(getComputedStyle(document.documentElement).fontSize) / 16);
