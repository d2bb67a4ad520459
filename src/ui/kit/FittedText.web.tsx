import { useLayoutEffect, useRef } from 'react';
import { Text, type TextProps } from 'react-native';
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

/** Reduces the font size until the text fits into its element. */
function shrinkToFit(element: HTMLElement, minimumFontScale: number): void {
  // Restore the original font size, which comes from class names.
  element.style.fontSize = '';
  const textRange = document.createRange();
  textRange.selectNodeContents(element);
  const width = element.clientWidth;
  // An opening animation may scale the element and its text. Divide the measured width of the text
  // by this scale below, to get the width without the animation.
  const { width: widthOnScreen } = element.getBoundingClientRect();
  // Measure the exact width, because `scrollWidth` is rounded to whole pixels. Browsers already
  // show an ellipsis if a fraction of a pixel is missing.
  const neededWidth =
    widthOnScreen > 0
      ? (textRange.getBoundingClientRect().width * width) / widthOnScreen
      : element.scrollWidth;
  if (neededWidth < width + MEASURING_TOLERANCE) return;
  const scale = (width - SPARE_WIDTH) / neededWidth;
  const fontSize = parseFloat(getComputedStyle(element).fontSize);
  // The smallest font size must not grow when the user enlarges all texts, so divide by the scale
  // of the texts.
  const minScale = minimumFontScale / getTextScale();
  element.style.fontSize = `${fontSize * Math.max(scale, minScale)}px`;
}

/**
 * One line of text that shrinks until it fits. Browsers have no built-in way to do this. Set the
 * font size with class names, not with `style`.
 */
export function FittedText({ minimumFontScale = 0, children, ...text }: TextProps) {
  const view = useRef<Text>(null);
  // Create a new `ResizeObserver` for each text, because a new text does not change the size of the
  // parent. Each new observer calls `shrink` once at the start.
  useLayoutEffect(() => {
    // On the web, refs contain DOM elements.
    const element = view.current as unknown as HTMLElement;
    const shrink = () => shrinkToFit(element, minimumFontScale);
    // Measure only in the observer, which also runs before the next paint. Measuring here would
    // force the browser to lay out a screen that is still rendering.
    const observer = new ResizeObserver(shrink);
    observer.observe(element.parentElement ?? element);
    // Shrink the text again after a font has loaded, because the width of the text may have
    // changed.
    document.fonts.addEventListener('loadingdone', shrink);
    return () => {
      observer.disconnect();
      document.fonts.removeEventListener('loadingdone', shrink);
    };
  }, [children, minimumFontScale]);
  return (
    <Text ref={view} numberOfLines={1} {...text}>
      {children}
    </Text>
  );
}
