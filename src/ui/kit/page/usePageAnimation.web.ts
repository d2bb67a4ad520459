import { useEffectEvent, useLayoutEffect, useState, type RefObject } from 'react';
import type { View } from 'react-native';
import {
  animatePageClosing,
  animatePageOpening,
  keepCoveredPageVisible,
  type SlideDirection,
} from './pageAnimations';

/** On the web, refs contain DOM elements. Call this only while the page is mounted. */
const getElement = (page: RefObject<View | null>) => page.current as unknown as HTMLElement;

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

  const animateOpening = useEffectEvent(() => {
    if (direction) animatePageOpening(getElement(page), direction);
  });
  useLayoutEffect(() => {
    if (hasOpened) animateOpening();
  }, [hasOpened]);

  useLayoutEffect(() => {
    if (isCovered) keepCoveredPageVisible(getElement(page));
  }, [page, isCovered]);

  const animateClosing = useEffectEvent((element: HTMLElement) => {
    if (direction) animatePageClosing(element, direction);
  });
  useLayoutEffect(() => {
    const element = getElement(page);
    // `animateClosing` needs the page in the document, so use a layout effect. With `useEffect`,
    // the cleanup would run after the page is removed.
    return () => animateClosing(element);
  }, [page]);
}
