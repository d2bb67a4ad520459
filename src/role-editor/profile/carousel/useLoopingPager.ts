import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import type { ScrollView } from 'react-native';
import { useReducedMotion } from 'react-native-reanimated';
import { useScrollEnd } from '@/ui/kit';
import { getImageIndexOnPage, getOriginalPage, getPageOfImage } from './loopingPages';

interface LoopingPagerOptions {
  images: string[];
  /** The width of an image in points. */
  width: number;
  /** The index of the image to show, which the caller stores. The pager scrolls to a new index. */
  index: number;
  /** Increase this number to jump to `index` at once, even while the user is swiping. */
  restartCount?: number;
  /** Called when the user has moved to an image. The caller must then store the new index. */
  onShow: (index: number) => void;
}

/**
 * Controls a horizontal `ScrollView` that contains the pages of `createLoopingPages`. The calling
 * component must always render the `ScrollView`. Otherwise, the wrong image may appear briefly.
 */
export function useLoopingPager({
  images,
  width,
  index,
  restartCount = 0,
  onShow,
}: LoopingPagerOptions) {
  const count = images.length;
  const scroller = useRef<ScrollView>(null);
  const hasReducedMotion = useReducedMotion();
  // The first scroll position on phones. It must not change later, or the list would jump.
  const [contentOffset] = useState({ x: getPageOfImage(index, count) * width, y: 0 });

  /** The page that is visible, or to which the list is scrolling. */
  const currentPage = useRef(0);

  const goToPage = (page: number, { animated }: { animated: boolean }) => {
    currentPage.current = page;
    scroller.current?.scrollTo({ x: page * width, animated: animated && !hasReducedMotion });
  };

  const pagesKey = JSON.stringify([images, width, restartCount]);
  const previousPagesKey = useRef<string>(undefined);
  const showImage = useEffectEvent(() => {
    const hasNewPages = pagesKey !== previousPagesKey.current;
    previousPagesKey.current = pagesKey;
    // After a swipe or `step`, the list already shows the image.
    const isVisible = getImageIndexOnPage(currentPage.current, count) === index;
    if (hasNewPages) goToPage(getPageOfImage(index, count), { animated: false });
    else if (!isVisible) goToPage(getPageOfImage(index, count), { animated: true });
  });
  useLayoutEffect(() => {
    showImage();
  }, [pagesKey, index]);

  /**
   * If the list shows a copy of the first or last image, jumps to the original image, which looks
   * the same. The user can then continue in the same direction.
   */
  const replaceCopy = () => {
    const originalPage = getOriginalPage(currentPage.current, count);
    if (originalPage !== currentPage.current) goToPage(originalPage, { animated: false });
  };

  // This callback also runs after `goToPage`. `onShow` then receives the same index again.
  const scrollHandlers = useScrollEnd(({ x }) => {
    // Browsers report the last scroll event late, even if the list has unmounted in the meantime.
    // The offset is then 0.
    if (!scroller.current) return;
    const page = Math.round(x / Math.max(width, 1));
    currentPage.current = page;
    replaceCopy();
    onShow(getImageIndexOnPage(page, count));
  });

  const step = (direction: 1 | -1) => {
    replaceCopy();
    const page = currentPage.current + direction;
    goToPage(page, { animated: true });
    onShow(getImageIndexOnPage(page, count));
  };

  return {
    /**
     * Shows the next (1) or previous (-1) image, for mouse and keyboard. Needs at least two images.
     */
    step,
    scrollViewProps: {
      ref: scroller,
      contentOffset,
      // Phones ignore `scrollTo` while new pages are not laid out, so repeat the call afterwards.
      onContentSizeChange: () => goToPage(currentPage.current, { animated: false }),
      ...scrollHandlers,
    },
  };
}
