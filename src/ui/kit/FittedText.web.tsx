import { useLayoutEffect, useRef } from 'react';
import { Text } from 'react-native';
import type { FittedTextProps } from './fittedTextProps';
import { shrinkTextToFit } from './shrinkTextToFit';

/**
 * One line of text that shrinks until it fits. Browsers have no built-in way to do this. The text is
 * measured again when its parent changes its width, but not when a sibling does.
 */
export function FittedText({ minimumFontScale = 0, children, ...text }: FittedTextProps) {
  const view = useRef<Text>(null);
  const { className } = text;
  useLayoutEffect(() => {
    // On the web, refs contain DOM elements.
    const element = view.current as unknown as HTMLElement;
    const shrink = () => shrinkTextToFit(element, minimumFontScale);
    // A new observer calls `shrink` once, before the next paint. Do not call `shrink` here, because
    // the browser would have to lay out a screen that is still rendering.
    const observer = new ResizeObserver(shrink);
    observer.observe(element.parentElement ?? element);
    // The width of the text may change when a font has loaded.
    document.fonts.addEventListener('loadingdone', shrink);
    return () => {
      observer.disconnect();
      document.fonts.removeEventListener('loadingdone', shrink);
    };
    // `children` and `className` affect the width of the text, so measure again when they change.
  }, [children, className, minimumFontScale]);
  return (
    <Text ref={view} numberOfLines={1} {...text}>
      {children}
    </Text>
  );
}
