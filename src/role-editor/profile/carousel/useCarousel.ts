import { useState } from 'react';

/**
 * Keeps track of the visible image in a role's profile. Goes back to the first image when the list
 * of images or the width changes.
 */
export function useCarousel(images: string[], width: number) {
  const contentKey = JSON.stringify([images, width]);
  const [state, setState] = useState({ contentKey, index: 0, restartCount: 0 });

  return {
    activeIndex: state.contentKey === contentKey ? state.index : 0,
    /** Increases with each call of `showFirst`, so that the pager jumps to the first image. */
    restartCount: state.restartCount,
    /** Records that the user has moved to an image. */
    setActiveIndex: (index: number) => setState((now) => ({ ...now, contentKey, index })),
    /** Shows the first image without an animation, even while the user is swiping. */
    showFirst: () =>
      setState((now) => ({ contentKey, index: 0, restartCount: now.restartCount + 1 })),
  };
}

export type CarouselState = ReturnType<typeof useCarousel>;
