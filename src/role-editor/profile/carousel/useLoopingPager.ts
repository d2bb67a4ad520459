import { useCallback, useEffectEvent, useLayoutEffect, useRef } from 'react';
import type { ScrollView } from 'react-native';
import { useReducedMotion } from 'react-native-reanimated';
import { useScrollEnd } from '@/ui/kit';
import { getImageIndexOnPage, getPageOfImage } from './loopingPages';

interface LoopingPagerOptions {
  /**
   * Identifies the images. If this key or the width changes, the pager shows the image at
   * `startIndex`.
   */
  contentKey: string;
  startIndex: number;
  /** The number of images. */
  count: number;
  /** The width of a page. */
  width: number;
  /** Called with the index of an image when the user has moved to this image. */
  onShow: (index: number) => void;
}

/**
 * Controls a `ScrollView` that contains the pages of `createLoopingPages`. After the last image,
 * the first image follows.
 */
export function useLoopingPager({
  contentKey,
  startIndex,
  count,
  width,
  onShow,
}: LoopingPagerOptions) {
  const scroller = useRef<ScrollView>(null);
  const hasReducedMotion = useReducedMotion();
  /** The index of the visible page. The page may be a copy of an image. */
  const page = useRef(0);

  const goToPage = useCallback(
    (nextPage: number, animated: boolean) => {
      page.current = nextPage;
      scroller.current?.scrollTo({ x: nextPage * width, animated });
    },
    [width],
  );

  /**
   * Shows an image without an animation, and repeats this in the next frame. Returns a function
   * that cancels the repetition.
   */
  const jumpToImage = useCallback(
    (index: number) => {
      const show = () => goToPage(getPageOfImage(index, count), false);
      show();
      // If the pages are new and not laid out yet, phones ignore this call, so repeat it in the
      // next frame.
      const frame = requestAnimationFrame(show);
      return () => cancelAnimationFrame(frame);
    },
    [goToPage, count],
  );

  const showStartImage = useEffectEvent(() => jumpToImage(startIndex));
  useLayoutEffect(() => showStartImage(), [contentKey, width]);

  /** Scrolls to an image, unless the image is already visible. */
  const scrollToImage = useCallback(
    (index: number) => {
      if (getImageIndexOnPage(page.current, count) === index) return;
      goToPage(getPageOfImage(index, count), !hasReducedMotion);
    },
    [goToPage, count, hasReducedMotion],
  );

  /**
   * If the visible page is one of the copies at the ends of the carousel, jumps to the original
   * image, which looks the same. The user can then continue in the same direction. Returns the page
   * of the original image.
   */
  const replaceCopy = (): number => {
    const originalPage = getPageOfImage(getImageIndexOnPage(page.current, count), count);
    if (originalPage !== page.current) goToPage(originalPage, false);
    return originalPage;
  };

  const scrollHandlers = useScrollEnd(({ x }) => {
    page.current = Math.round(x / Math.max(width, 1));
    onShow(getImageIndexOnPage(page.current, count));
    replaceCopy();
  });

  /** Shows the next (1) or previous (-1) image, for mouse and keyboard. */
  const step = (direction: 1 | -1) => {
    const nextPage = replaceCopy() + direction;
    goToPage(nextPage, !hasReducedMotion);
    onShow(getImageIndexOnPage(nextPage, count));
  };

  return { jumpToImage, scrollToImage, step, scrollerProps: { ref: scroller, ...scrollHandlers } };
}
