import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import type { ScrollView } from 'react-native';
import { useReducedMotion } from 'react-native-reanimated';
import { useScrollEnd } from '@/ui/kit';
import { getImageIndexOnPage, getPageOfImage } from './loopingPages';

interface LoopingPagerOptions {
  count: number;
  /** The width of an image in points. */
  width: number;
  /**
   * Identifies the list of images. When this key changes, the pager jumps to the image at `index`
   * instead of scrolling there. Only needed if the caller can replace the list.
   */
  contentKey?: string;
  /** The index of the image to show. When this index changes, the pager scrolls to the image. */
  index: number;
  /**
   * Called when another image appears because of a swipe or `step`. The caller must then pass the
   * new index as `index`.
   */
  onShow: (index: number) => void;
}

/**
 * Controls a `ScrollView` that contains the pages of `createLoopingPages`. After the last image,
 * the first image follows: the pages at both ends are copies of images, so the index of a page
 * differs from the index of its image.
 */
export function useLoopingPager({ count, width, contentKey, index, onShow }: LoopingPagerOptions) {
  const scroller = useRef<ScrollView>(null);
  const hasReducedMotion = useReducedMotion();
  // Calculate the first scroll position only once. If `contentOffset` changed later, the list would
  // jump.
  const [contentOffset] = useState({ x: getPageOfImage(index, count) * width, y: 0 });
  /**
   * The page at which the list rests, or to which it is scrolling. Can be one of the copies of
   * images at the ends of the list, which make the carousel loop.
   */
  const currentPage = useRef(getPageOfImage(index, count));

  const scrollToCurrentPage = ({ animated }: { animated: boolean }) =>
    scroller.current?.scrollTo({ x: currentPage.current * width, animated });

  const goToPage = (page: number, options: { animated: boolean }) => {
    currentPage.current = page;
    scrollToCurrentPage(options);
  };

  /** Shows an image without an animation. */
  const jumpToImage = (image: number) => {
    goToPage(getPageOfImage(image, count), { animated: false });
    // Phones ignore the first call while the pages are not laid out, so try again in the next frame.
    requestAnimationFrame(() => scrollToCurrentPage({ animated: false }));
  };

  // When the pages or their positions change, the old scroll position can show the wrong image,
  // so jump to the image at `index`.
  const handleNewPages = useEffectEvent(() => jumpToImage(index));
  useLayoutEffect(() => {
    handleNewPages();
  }, [contentKey, count, width]);

  const handleNewIndex = useEffectEvent(() => {
    // After a swipe, the image at the new index is already visible.
    if (getImageIndexOnPage(currentPage.current, count) === index) return;
    goToPage(getPageOfImage(index, count), { animated: !hasReducedMotion });
  });
  useEffect(() => {
    handleNewIndex();
  }, [index]);

  /**
   * If the current page is a copy of the first or last image, jumps to the original image, which
   * looks the same. The user can then continue in the same direction.
   */
  const replaceCopy = () => {
    const originalPage = getPageOfImage(getImageIndexOnPage(currentPage.current, count), count);
    if (originalPage !== currentPage.current) goToPage(originalPage, { animated: false });
  };

  // This also runs after the pager itself has scrolled. `onShow` then gets the same index again.
  const scrollHandlers = useScrollEnd(({ x }) => {
    currentPage.current = Math.round(x / Math.max(width, 1));
    onShow(getImageIndexOnPage(currentPage.current, count));
    replaceCopy();
  });

  /** Shows the next (1) or previous (-1) image, for mouse and keyboard. */
  const step = (direction: 1 | -1) => {
    // The pages at both ends of the carousel are copies of images, and no page follows after them.
    // So jump from a copy to the original image first.
    replaceCopy();
    goToPage(currentPage.current + direction, { animated: !hasReducedMotion });
    onShow(getImageIndexOnPage(currentPage.current, count));
  };

  return {
    jumpToImage,
    step,
    scrollViewProps: { ref: scroller, contentOffset, ...scrollHandlers },
  };
}
