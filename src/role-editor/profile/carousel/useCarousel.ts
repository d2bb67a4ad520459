import { useState } from 'react';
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
  const activeIndex = active.contentKey === contentKey ? active.index : 0;
  const setActiveIndex = (index: number) => setActive({ contentKey, index });

  const { jumpToImage, step, scrollViewProps } = useLoopingPager({
    count: images.length,
    width,
    contentKey,
    index: activeIndex,
    onShow: setActiveIndex,
  });

  return {
    activeIndex,
    /** Shows the first image without an animation. */
    showFirst: () => {
      setActiveIndex(0);
      jumpToImage(0);
    },
    step,
    scrollViewProps: {
      ...scrollViewProps,
      // `useLoopingPager` calculates the start position only once, perhaps before there are images.
      // When the images arrive, it calls `jumpToImage`, but phones ignore this call until the pages
      // are laid out. So calculate the start position again here.
      contentOffset: { x: getPageOfImage(0, images.length) * width, y: 0 },
    },
  };
}

export type CarouselScrollViewProps = ReturnType<typeof useCarousel>['scrollViewProps'];
