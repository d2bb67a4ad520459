import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import type { ScrollView } from 'react-native';
import { useReducedMotion } from 'react-native-reanimated';
import { useScrollEnd } from '@/ui/kit';
import { getImageIndexOnPage, getOriginalPage, getPageOfImage } from './loopingPages';

interface LoopingPagerOptions {
  images: string[];
  /** The width of an image in points. */
  width: number;
  /** The index of the image to show. When only this index changes, the pager scrolls there. */
  index: number;
  /** Increase this number to jump to `index` at once, even while the user is swiping. */
  restartCount?: number;
  /**
   * Called when the user has moved to an image. The caller must then pass the new index as `index`.
   */
  onShow: (index: number) => void;
}

/**
 * Controls a horizontal `ScrollView` that contains the pages of `createLoopingPages`. Returns the
 * view's props, and a function that moves to the next or previous image. Use this hook in a
 * component that renders the `ScrollView` from the start.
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

  const pagesKey = JSON.stringify([images, width, restartCount]);
  /** The page where the list rests or to which it scrolls, and the `pagesKey` of that time. */
  const position = useRef({ pagesKey: '', page: 0 });

  const goToPage = (page: number, { animated }: { animated: boolean }) => {
    position.current = { pagesKey, page };
    scroller.current?.scrollTo({ x: page * width, animated: animated && !hasReducedMotion });
  };

  const showImageAtIndex = useEffectEvent(() => {
    const arePagesNew = position.current.pagesKey !== pagesKey;
    // After a swipe, the image at the new index is already visible.
    const isVisible = getImageIndexOnPage(position.current.page, count) === index;
    if (arePagesNew || !isVisible) {
      goToPage(getPageOfImage(index, count), { animated: !arePagesNew });
    }
  });
  useLayoutEffect(() => {
    showImageAtIndex();
  }, [pagesKey, index]);

  /**
   * If the list shows a copy of the first or last image, jumps to the original image, which looks
   * the same. The user can then continue in the same direction.
   */
  const replaceCopy = () => {
    const originalPage = getOriginalPage(position.current.page, count);
    if (originalPage !== position.current.page) goToPage(originalPage, { animated: false });
  };

  // Also called after the pager itself has scrolled. `onShow` then gets the same index again.
  const scrollHandlers = useScrollEnd(({ x }) => {
    // Browsers report the last scroll event late, even if the list has unmounted in the meantime. The
    // offset is then 0.
    if (!scroller.current) return;
    const page = Math.round(x / Math.max(width, 1));
    position.current = { pagesKey, page };
    replaceCopy();
    onShow(getImageIndexOnPage(page, count));
  });

  const step = (direction: 1 | -1) => {
    replaceCopy();
    const page = position.current.page + direction;
    goToPage(page, { animated: true });
    onShow(getImageIndexOnPage(page, count));
  };

  return {
    /** Shows the next (1) or previous (-1) image, for mouse and keyboard. */
    step,
    scrollViewProps: {
      ref: scroller,
      contentOffset,
      // Phones ignore `scrollTo` while new pages are not laid out, so repeat the call afterwards.
      onContentSizeChange: () => goToPage(position.current.page, { animated: false }),
      ...scrollHandlers,
    },
  };
}
