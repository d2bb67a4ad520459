import { useCallback } from 'react';
import { Text, type TextProps } from 'react-native';
import { getTextScale } from '../theme/textScale';

/** Reduces the font size until the text fits into its element. */
function shrinkToFit(element: HTMLElement, minimumFontScale: number): void {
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
  if (neededWidth < width + 0.05) return;
  const scale = (width - 0.5) / neededWidth;
  const fontSize = parseFloat(getComputedStyle(element).fontSize);
  // The smallest font size must not grow when the user enlarges all texts, so divide by the scale
  // of the texts.
  const minScale = minimumFontScale / getTextScale();
  element.style.fontSize = `${fontSize * Math.max(scale, minScale)}px`;
}

/** One line of text that shrinks until it fits. Browsers have no built-in way to do this. */
export function FittedText({ minimumFontScale = 0, ...text }: TextProps) {
  const fit = useCallback(
    (node: Text | null) => {
      const element = node as unknown as HTMLElement | null;
      if (!element) return undefined;
      const shrink = () => shrinkToFit(element, minimumFontScale);
      // Measure only in the observer, which also runs before the first paint. Measuring here would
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
    },
    [minimumFontScale],
  );
  return <Text key={String(text.children)} ref={fit} numberOfLines={1} {...text} />;
}
