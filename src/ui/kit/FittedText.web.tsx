import { useCallback } from 'react';
import { Text, type TextProps } from 'react-native';
import { getTextScale } from '../theme/textScale';

/** One line of text that shrinks until it fits; browsers need to be told how much. */
export function FittedText({ minimumFontScale = 0, ...text }: TextProps) {
  const fit = useCallback(
    (node: Text | null) => {
      const element = node as unknown as HTMLElement | null;
      if (!element) return;
      const shrink = () => {
        element.style.fontSize = '';
        const line = document.createRange();
        line.selectNodeContents(element);
        // What is around it may still grow, even out of nothing: then it is drawn smaller than laid out.
        const width = element.clientWidth;
        const { width: drawn } = element.getBoundingClientRect();
        // A part of a pixel too much is enough for an ellipsis, and `scrollWidth` is rounded.
        const needed =
          drawn > 0 ? (line.getBoundingClientRect().width * width) / drawn : element.scrollWidth;
        if (needed < width + 0.05) return;
        const scale = (width - 0.5) / needed;
        const size = parseFloat(getComputedStyle(element).fontSize);
        // A text that was made larger may give that up before it is cut.
        const smallest = minimumFontScale / getTextScale();
        element.style.fontSize = `${size * Math.max(scale, smallest)}px`;
      };
      // It looks for the first time before the text is painted. A look from here would have the
      // browser lay out a screen that is still being made.
      const observer = new ResizeObserver(shrink);
      observer.observe(element.parentElement ?? element);
      // The text may be there before its font.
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
