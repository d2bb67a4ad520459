import { useCallback, useEffectEvent, useLayoutEffect, useRef } from 'react';
import type { ScrollView } from 'react-native';
import { useReducedMotion } from 'react-native-reanimated';
import { useScrollEnd } from '@/ui/kit';
import { getImageIndexOnPage, getPageOfImage } from './loopingPages';

interface LoopingPagerOptions {
  /**
   * Identifies the list of images. When this key or the width changes, the pager returns to the
   * image at `startIndex`.
   */
  contentKey: string;
  startIndex: number;
  count: number;
  width: number;
  /**
   * Called with the index of an image after a swipe and after `step`. Not called after
   * `jumpToImage` and `scrollToImage`, because their caller knows the image.
   */
  onShow: (index: number) => void;
}

/**
 * Controls a `ScrollView` that contains the pages of `createLoopingPages`. After the last image,
 * the first image follows: the pages at both ends are copies of images, so the index of a page
 * differs from the index of its image.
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
  /** The index of the visible page, which may be a copy of an image. */
  const visiblePage = useRef(0);

  const goToPage = useCallback(
    (page: number, { animated }: { animated: boolean }) => {
      visiblePage.current = page;
      scroller.current?.scrollTo({ x: page * width, animated });
    },
    [width],
  );

  /**
   * Shows an image without an animation. Phones ignore this while the pages are not laid out, so
   * the function tries again in the next frame. Returns a function that cancels the second attempt.
   */
  const jumpToImage = useCallback(
    (index: number) => {
      const show = () => goToPage(getPageOfImage(index, count), { animated: false });
      show();
      const frame = requestAnimationFrame(show);
      return () => cancelAnimationFrame(frame);
    },
    [goToPage, count],
  );

  const showStartImage = useEffectEvent(() => jumpToImage(startIndex));
  useLayoutEffect(() => {
    const cancelSecondCall = showStartImage();
    return cancelSecondCall;
  }, [contentKey, width]);

  const scrollToImage = useCallback(
    (index: number) => {
      if (getImageIndexOnPage(visiblePage.current, count) === index) return;
      goToPage(getPageOfImage(index, count), { animated: !hasReducedMotion });
    },
    [goToPage, count, hasReducedMotion],
  );

  /**
   * If the visible page is a copy of the first or last image, jumps to the original image, which
   * looks the same. The user can then continue in the same direction.
   */
  const replaceCopy = () => {
    const originalPage = getPageOfImage(getImageIndexOnPage(visiblePage.current, count), count);
    if (originalPage !== visiblePage.current) goToPage(originalPage, { animated: false });
  };

  const scrollHandlers = useScrollEnd(({ x }) => {
    visiblePage.current = Math.round(x / Math.max(width, 1));
    onShow(getImageIndexOnPage(visiblePage.current, count));
    replaceCopy();
  });

  /** Shows the next (1) or previous (-1) image, for mouse and keyboard. */
  const step = (direction: 1 | -1) => {
    // The carousel begins and ends with copies of images, so that it can loop. If a copy is
    // visible, first jump to the original image, because the carousel ends at the copy.
    replaceCopy();
    const nextPage = visiblePage.current + direction;
    goToPage(nextPage, { animated: !hasReducedMotion });
    onShow(getImageIndexOnPage(nextPage, count));
  };

  return { jumpToImage, scrollToImage, step, scrollerProps: { ref: scroller, ...scrollHandlers } };
}
