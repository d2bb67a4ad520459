import { useEffect, useRef } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import { isWeb } from '@/platform/device';

/** How near the end counts as there, in heights of the list. */
export const END_DISTANCE = 0.2;

interface EndAfterScrollOptions {
  /** Another list begins unscrolled, and so does one that was cut. */
  listId: string;
  rowCount: number;
  canLoad: boolean;
  onEnd: () => void;
  onScroll: (offset: number) => void;
}

const isNearEnd = ({ contentOffset, contentSize, layoutMeasurement }: NativeScrollEvent) =>
  contentSize.height - layoutMeasurement.height - contentOffset.y <=
  END_DISTANCE * layoutMeasurement.height;

/**
 * Asks for more at the end of a list, but not before the user has scrolled. The list itself tells
 * of its end once for each length, so an end that came too early is asked for again here.
 */
export function useEndAfterScroll(options: EndAfterScrollOptions) {
  const { listId, rowCount, canLoad, onEnd, onScroll } = options;
  const state = useRef({ hasScrolled: false, isAtEnd: false, rowCount, height: 0, offset: 0 });
  useEffect(() => {
    state.current.hasScrolled = false;
  }, [listId]);
  useEffect(() => {
    if (rowCount < state.current.rowCount) state.current.hasScrolled = false;
    state.current.rowCount = rowCount;
  }, [rowCount]);

  const ask = () => {
    const { hasScrolled, isAtEnd } = state.current;
    if (hasScrolled && isAtEnd && canLoad) onEnd();
  };
  const begin = () => {
    state.current.hasScrolled = true;
    ask();
  };

  return {
    scrollEventThrottle: 16,
    onScrollBeginDrag: begin,
    onMomentumScrollBegin: begin,
    // Browsers tell of no drags.
    ...(isWeb && { onWheel: begin, onTouchMove: begin }),
    onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
      const { contentOffset, contentSize } = nativeEvent;
      const offset = contentOffset.y;
      const { height } = contentSize;
      const before = state.current;
      // A list whose length changes moves by itself.
      const isMoved = offset !== before.offset && [0, height].includes(before.height);
      state.current = {
        ...before,
        ...{ height, offset, isAtEnd: isNearEnd(nativeEvent) },
        hasScrolled: before.hasScrolled || (isMoved && offset > 0),
      };
      onScroll(offset);
      ask();
    },
    onEndReached: () => {
      state.current.isAtEnd = true;
      ask();
    },
  };
}
