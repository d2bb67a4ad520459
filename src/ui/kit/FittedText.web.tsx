import { useCallback } from 'react';
import { Text, type TextProps } from 'react-native';

/** One line of text that shrinks until it fits; browsers need to be told how much. */
export function FittedText({ minimumFontScale = 0, ...text }: TextProps) {
  const fit = useCallback(
    (node: Text | null) => {
      const element = node as unknown as HTMLElement | null;
      if (!element) return;
      const shrink = () => {
        element.style.fontSize = '';
        const scale = element.clientWidth / element.scrollWidth;
        if (scale >= 1) return;
        const size = parseFloat(getComputedStyle(element).fontSize);
        element.style.fontSize = `${size * Math.max(scale, minimumFontScale)}px`;
      };
      // It looks for the first time before the text is painted. A look from here would have the
      // browser lay out a screen that is still being made.
      const observer = new ResizeObserver(shrink);
      observer.observe(element.parentElement ?? element);
      return () => observer.disconnect();
    },
    [minimumFontScale],
  );
  return <Text key={String(text.children)} ref={fit} numberOfLines={1} {...text} />;
}
