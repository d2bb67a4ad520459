import { useEffectEvent, useLayoutEffect, useRef, type RefObject } from 'react';
import type { View } from 'react-native';
import {
  animatePageClosing,
  animatePageOpening,
  keepCoveredPageVisible,
  type SlideDirection,
} from './pageAnimations';

/**
 * Animates a page of the browser's stack navigator when it opens, is covered by another page, or
 * closes. Without a `direction`, the page opens and closes immediately.
 */
export function usePageAnimation(
  pageRef: RefObject<View | null>,
  isFocused: boolean,
  direction: SlideDirection | undefined,
): void {
  // The navigator can mount a page in advance, so the page opens only when it gets the focus for
  // the first time. When it loses the focus again, another page covers it.
  const hasOpened = useRef(false);
  const handleFocusChange = useEffectEvent((page: HTMLElement) => {
    if (!isFocused) {
      if (hasOpened.current) keepCoveredPageVisible(page);
      return;
    }
    if (!hasOpened.current && direction) animatePageOpening(page, direction);
    hasOpened.current = true;
  });
  const handleUnmount = useEffectEvent((page: HTMLElement) => {
    if (direction) animatePageClosing(page, direction);
  });

  // On the web, refs contain DOM elements.
  useLayoutEffect(() => {
    handleFocusChange(pageRef.current as unknown as HTMLElement);
  }, [pageRef, isFocused]);
  useLayoutEffect(() => {
    const page = pageRef.current as unknown as HTMLElement;
    // Use a layout effect, because its cleanup runs before React removes the page.
    return () => handleUnmount(page);
  }, [pageRef]);
}
