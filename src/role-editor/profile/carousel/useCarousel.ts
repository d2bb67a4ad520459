import { useCallback, useLayoutEffect, useRef, useState } from 'react';
import type { ScrollView } from 'react-native';
import { useReducedMotion } from 'react-native-reanimated';
import { useScrollEnd } from '@/ui/kit';
import { getImageOnPage, getPageOfImage } from './loopingPages';

/**
 * State of a looping carousel: after the last image, the first image follows. For the loop, the
 * first page is a copy of the last image, and the last page is a copy of the first image.
 */
export function useCarousel(images: string[], width: number) {
  const scroller = useRef<ScrollView>(null);
  const hasReducedMotion = useReducedMotion();
  const count = images.length;
  const firstPage = getPageOfImage(0, count);
  const page = useRef(firstPage);

  // The stored index is only valid for these images and this width. If they change, the carousel
  // starts with the first image.
  const contentKey = JSON.stringify([images, width]);
  const [active, setActive] = useState({ contentKey, index: 0 });
  const activeIndex = active.contentKey === contentKey ? active.index : 0;

  const goToPage = useCallback(
    (nextPage: number, animated = false) => {
      page.current = nextPage;
      scroller.current?.scrollTo({ x: nextPage * width, animated });
    },
    [width],
  );
  const showFirstImage = useCallback(() => {
    setActive({ contentKey, index: 0 });
    goToPage(firstPage);
  }, [contentKey, goToPage, firstPage]);

  useLayoutEffect(() => {
    goToPage(firstPage);
    // Phones ignore the first call, because the new pages are not laid out yet. So repeat the call
    // in the next frame.
    const frame = requestAnimationFrame(() => goToPage(firstPage));
    return () => cancelAnimationFrame(frame);
  }, [contentKey, goToPage, firstPage]);

  const scrollHandlers = useScrollEnd(({ x }) => {
    const settledPage = Math.round(x / Math.max(width, 1));
    const index = getImageOnPage(settledPage, count);
    setActive({ contentKey, index });
    page.current = settledPage;
    // If the visible page is a copy, jump to the original image, which looks the same. The user can
    // then continue to swipe.
    if (settledPage !== getPageOfImage(index, count)) goToPage(getPageOfImage(index, count));
  });

  /** Shows the next (1) or previous (-1) image, for mouse and keyboard. */
  const step = (direction: 1 | -1) => {
    const originalPage = getPageOfImage(getImageOnPage(page.current, count), count);
    if (originalPage !== page.current) goToPage(originalPage);
    goToPage(originalPage + direction, !hasReducedMotion);
    setActive({ contentKey, index: getImageOnPage(originalPage + direction, count) });
  };

  return {
    activeIndex,
    showFirst: showFirstImage,
    step,
    scrollViewProps: {
      ref: scroller,
      contentOffset: { x: firstPage * width, y: 0 },
      ...scrollHandlers,
    },
  };
}

export type CarouselScrollViewProps = ReturnType<typeof useCarousel>['scrollViewProps'];
