import { useRef, useState } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent, ScrollViewProps } from 'react-native';

/**
 * Returns whether a scroll view has hidden content above and below, and the props that measure
 * this. Ignores up to `tolerance` points of hidden content. Re-renders only when the result
 * changes.
 */
export function useScrollOverflow(tolerance: number) {
  const measured = useRef({ contentHeight: 0, height: 0, offset: 0 });
  const [overflow, setOverflow] = useState({ hasMoreAbove: false, hasMoreBelow: false });

  const update = (changes: Partial<typeof measured.current>) => {
    measured.current = { ...measured.current, ...changes };
    const { contentHeight, height, offset } = measured.current;
    // Check the height as well, because iPhones let the user drag even short content beyond its
    // end. The offset is then above 0, although there is nothing to scroll.
    const isScrollable = contentHeight > height + 1;
    const hasMoreAbove = isScrollable && offset > tolerance;
    const hasMoreBelow = isScrollable && offset + height < contentHeight - tolerance;
    setOverflow((previous) =>
      previous.hasMoreAbove === hasMoreAbove && previous.hasMoreBelow === hasMoreBelow
        ? previous
        : { hasMoreAbove, hasMoreBelow },
    );
  };

  return {
    ...overflow,
    scrollProps: {
      scrollEventThrottle: 16,
      onLayout: ({ nativeEvent }) => update({ height: nativeEvent.layout.height }),
      onContentSizeChange: (_width, contentHeight) => update({ contentHeight }),
      onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) =>
        update({ offset: nativeEvent.contentOffset.y }),
    } satisfies ScrollViewProps,
  };
}
