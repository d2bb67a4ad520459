import { useEffect, useRef } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import { isWeb } from '@/platform/device';

/** The distance to the end at which more roles are loaded, relative to the height of the list. */
export const LOAD_MORE_THRESHOLD = 0.2;

interface LoadMoreOptions {
  /** Identifies the list. Another list counts as not scrolled yet. */
  listId: string;
  /** A list that has become shorter was loaded again, so it counts as not scrolled yet, too. */
  rowCount: number;
  canLoad: boolean;
  onEnd: () => void;
  onScroll: (offset: number) => void;
}

const isNearEnd = ({ contentOffset, contentSize, layoutMeasurement }: NativeScrollEvent) =>
  contentSize.height - layoutMeasurement.height - contentOffset.y <=
  LOAD_MORE_THRESHOLD * layoutMeasurement.height;

/**
 * Returns the scroll props of a list that calls `onEnd` near its end, but not before the user has
 * scrolled. `FlatList` reports each end only once. If it does so before the user scrolls, this hook
 * remembers the end and calls `onEnd` later.
 */
export function useLoadMoreAfterScroll(options: LoadMoreOptions) {
  const { listId, rowCount, canLoad, onEnd, onScroll } = options;
  const state = useRef({ hasScrolled: false, isAtEnd: false, rowCount, height: 0, offset: 0 });
  useEffect(() => {
    state.current.hasScrolled = false;
  }, [listId]);
  useEffect(() => {
    if (rowCount < state.current.rowCount) state.current.hasScrolled = false;
    state.current.rowCount = rowCount;
  }, [rowCount]);

  const loadMoreAtEnd = () => {
    const { hasScrolled, isAtEnd } = state.current;
    if (hasScrolled && isAtEnd && canLoad) onEnd();
  };
  const handleUserScroll = () => {
    state.current.hasScrolled = true;
    loadMoreAtEnd();
  };

  const scrollProps = {
    scrollEventThrottle: 16,
    onScrollBeginDrag: handleUserScroll,
    onMomentumScrollBegin: handleUserScroll,
    onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
      const offset = nativeEvent.contentOffset.y;
      const { height } = nativeEvent.contentSize;
      const previous = state.current;
      // When the length of the list changes, its offset may change without the user.
      const isSameLength = previous.height === 0 || previous.height === height;
      const isMovedByUser = isSameLength && offset !== previous.offset && offset > 0;
      state.current = {
        rowCount: previous.rowCount,
        height,
        offset,
        isAtEnd: isNearEnd(nativeEvent),
        hasScrolled: previous.hasScrolled || isMovedByUser,
      };
      onScroll(offset);
      loadMoreAtEnd();
    },
    onEndReached: () => {
      state.current.isAtEnd = true;
      loadMoreAtEnd();
    },
  };
  // Browsers do not report drags.
  return isWeb
    ? { ...scrollProps, onWheel: handleUserScroll, onTouchMove: handleUserScroll }
    : scrollProps;
}
