import { useCallback, useState } from 'react';
import { getPageOfImage } from './loopingPages';
import { useLoopingPager } from './useLoopingPager';

/**
 * State of the looping carousel in a role's profile. The carousel starts again with the first image
 * if the images or the width change.
 */
export function useCarousel(images: string[], width: number) {
  const contentKey = JSON.stringify([images, width]);
  /**
   * The index of the visible image, and the `contentKey` for which the index was set. If the images
   * or the width have changed since, the carousel shows the first image.
   */
  const [active, setActive] = useState({ contentKey, index: 0 });
  const { jumpToImage, step, scrollerProps } = useLoopingPager({
    contentKey,
    startIndex: 0,
    count: images.length,
    width,
    onShow: (index) => setActive({ contentKey, index }),
  });

  const showFirst = useCallback(() => {
    setActive({ contentKey, index: 0 });
    jumpToImage(0);
  }, [contentKey, jumpToImage]);

  return {
    activeIndex: active.contentKey === contentKey ? active.index : 0,
    showFirst,
    step,
    scrollViewProps: {
      ...scrollerProps,
      contentOffset: { x: getPageOfImage(0, images.length) * width, y: 0 },
    },
  };
}

export type CarouselScrollViewProps = ReturnType<typeof useCarousel>['scrollViewProps'];
