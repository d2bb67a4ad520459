import { useRef, useState } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent, ScrollViewProps } from 'react-native';

/**
 * Returns whether a scroll view has more content above and below its visible part, and the props
 * that measure this. Re-renders only when one of these two values changes, not for each scroll
 * event. `tolerance` is the distance from an end, in points, at which the view counts as fully
 * scrolled.
 */
export function useScrollEdges(tolerance: number) {
  const measured = useRef({ contentHeight: 0, height: 0, offset: 0 });
  const [edges, setEdges] = useState({ hasMoreAbove: false, hasMoreBelow: false });

  const update = (changes: Partial<typeof measured.current>) => {
    measured.current = { ...measured.current, ...changes };
    const { contentHeight, height, offset } = measured.current;
    // Check the height as well: iPhones let the user drag the content beyond its end, so the offset
    // can be above 0 even in a view that is too short to scroll.
    const isScrollable = contentHeight > height + 1;
    const hasMoreAbove = isScrollable && offset > tolerance;
    const hasMoreBelow = isScrollable && offset + height < contentHeight - tolerance;
    setEdges((previous) =>
      previous.hasMoreAbove === hasMoreAbove && previous.hasMoreBelow === hasMoreBelow
        ? previous
        : { hasMoreAbove, hasMoreBelow },
    );
  };

  return {
    ...edges,
    scrollProps: {
      scrollEventThrottle: 16,
      onLayout: ({ nativeEvent }) => update({ height: nativeEvent.layout.height }),
      onContentSizeChange: (_width, contentHeight) => update({ contentHeight }),
      onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) =>
        update({ offset: nativeEvent.contentOffset.y }),
    } satisfies ScrollViewProps,
  };
}
