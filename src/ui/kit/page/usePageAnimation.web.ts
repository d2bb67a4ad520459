import { useEffectEvent, useLayoutEffect, useState, type RefObject } from 'react';
import type { View } from 'react-native';
import { animatePageClosing, animatePageOpening, keepCoveredPageVisible } from './pageAnimations';
import type { SlideDirection } from './runPageAnimations';

/**
 * Animates a page of the browser's stack navigator when it opens, is covered by another page, or
 * closes. Without a `direction`, the page opens and closes immediately.
 */
export function usePageAnimation(
  page: RefObject<View | null>,
  isFocused: boolean,
  direction: SlideDirection | undefined,
): void {
  // The navigator can mount a page in advance, so the page opens only when it gets the focus for
  // the first time. When it loses the focus again, another page covers it.
  const [hasOpened, setHasOpened] = useState(isFocused);
  if (isFocused && !hasOpened) setHasOpened(true);
  const isCovered = hasOpened && !isFocused;

  const handleOpened = useEffectEvent((element: HTMLElement) => {
    if (direction) animatePageOpening(element, direction);
  });
  const handleUnmount = useEffectEvent((element: HTMLElement) => {
    if (direction) animatePageClosing(element, direction);
  });

  // On the web, refs contain DOM elements.
  useLayoutEffect(() => {
    if (hasOpened) handleOpened(page.current as unknown as HTMLElement);
  }, [page, hasOpened]);
  useLayoutEffect(() => {
    if (isCovered) keepCoveredPageVisible(page.current as unknown as HTMLElement);
  }, [page, isCovered]);
  useLayoutEffect(() => {
    const element = page.current as unknown as HTMLElement;
    // This cleanup function runs while the page is still in the document.
    return () => handleUnmount(element);
  }, [page]);
}
