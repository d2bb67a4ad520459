import { getTextScale } from '../theme/textScale';

/**
 * Inaccuracy of the measured widths, in pixels. Text that is wider than its element by less than
 * this is not shrunk.
 */
const MEASURING_TOLERANCE = 0.05;
/**
 * Space that stays free beside shrunk text, in pixels, because the width of the text is not exactly
 * proportional to its font size.
 */
const SPARE_WIDTH = 0.5;

/** Returns the width of the whole text, even if the element is too narrow for it. */
function measureText(element: HTMLElement): number {
  const widthOnScreen = element.getBoundingClientRect().width;
  if (widthOnScreen === 0) return element.scrollWidth;
  // Measure the exact width, because `scrollWidth` is rounded to whole pixels. Browsers show an
  // ellipsis even if only a fraction of a pixel is missing.
  const range = document.createRange();
  range.selectNodeContents(element);
  // An opening animation may scale the element and its text. Return the width without this scale.
  const animationScale = widthOnScreen / element.clientWidth;
  return range.getBoundingClientRect().width / animationScale;
}

/**
 * Shrinks a line of text that is wider than its element, but not below `minimumFontScale`. The
 * original font size must come from class names, because this function overwrites
 * `element.style.fontSize`.
 */
export function shrinkTextToFit(element: HTMLElement, minimumFontScale: number): void {
  // Restore the original font size.
  element.style.fontSize = '';
  const width = element.clientWidth;
  const textWidth = measureText(element);
  if (textWidth < width + MEASURING_TOLERANCE) return;
  const scale = (width - SPARE_WIDTH) / textWidth;
  // The browser's text size setting also scales the original font size. Divide by this scale, so
  // that the min font size does not grow with the setting.
  const minScale = minimumFontScale / getTextScale();
  const fontSize = parseFloat(getComputedStyle(element).fontSize);
  element.style.fontSize = `${fontSize * Math.max(scale, minScale)}px`;
}
