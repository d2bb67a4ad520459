import { useCallback, useLayoutEffect, useRef, useState } from 'react';
import type { ScrollView } from 'react-native';
import { useReducedMotion } from 'react-native-reanimated';
import { useScrollRest } from '@/ui/kit';
import { pageOf, pictureOn } from './pages';

/** Which of a role's pictures is in view, and how to bring another one there. */
export function useCarousel(pictures: string[], width: number) {
  const scroller = useRef<ScrollView>(null);
  const isStill = useReducedMotion();
  const count = pictures.length;
  const firstPage = pageOf(0, count);
  const page = useRef(firstPage);

  const content = JSON.stringify([pictures, width]);
  const [active, setActive] = useState({ content, index: 0 });
  const activeIndex = active.content === content ? active.index : 0;

  const goTo = useCallback(
    (next: number, animated = false) => {
      page.current = next;
      scroller.current?.scrollTo({ x: next * width, animated });
    },
    [width],
  );
  const showFirst = useCallback(() => {
    setActive({ content, index: 0 });
    goTo(firstPage);
  }, [content, goTo, firstPage]);

  // Other pictures, or pages of another width, begin anew.
  useLayoutEffect(() => {
    goTo(firstPage);
    // Phones lay out new pages first.
    const frame = requestAnimationFrame(() => goTo(firstPage));
    return () => cancelAnimationFrame(frame);
  }, [content, goTo, firstPage]);

  const rest = useScrollRest(({ x }) => {
    const settled = Math.round(x / Math.max(width, 1));
    const index = pictureOn(settled, count);
    setActive({ content, index });
    page.current = settled;
    // From a copy it goes on, unseen, at the picture itself.
    if (settled !== pageOf(index, count)) goTo(pageOf(index, count));
  });

  /** For those who have no finger to swipe with. */
  const step = (by: 1 | -1) => {
    const here = pageOf(pictureOn(page.current, count), count);
    if (here !== page.current) goTo(here);
    goTo(here + by, !isStill);
    setActive({ content, index: pictureOn(here + by, count) });
  };

  return { scroller, rest, activeIndex, showFirst, step, firstPage };
}
