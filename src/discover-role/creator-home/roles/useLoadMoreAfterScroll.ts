import { useRef } from 'react';
import type { LayoutChangeEvent, NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import { isWeb } from '@/platform/device';

/** The distance to the end at which more rows load, as a fraction of the list's visible height. */
const LOAD_MORE_THRESHOLD = 0.2;

interface LoadMoreOptions {
  /** Whether there are more rows to load, and no further rows are being loaded. */
  canLoad: boolean;
  /** May be called several times before `canLoad` changes. */
  onLoadMore: () => void;
  onScroll: (offset: number) => void;
}

/**
 * Returns the props of a `FlatList` that loads more rows near its end. The props replace
 * `onEndReached`, which also fires before the user scrolls: a short list would load all pages
 * immediately.
 */
export function useLoadMoreAfterScroll({ canLoad, onLoadMore, onScroll }: LoadMoreOptions) {
  const metrics = useRef({ visibleHeight: 0, contentHeight: 0, offset: 0 });

  const loadMoreNearEnd = () => {
    const { visibleHeight, contentHeight, offset } = metrics.current;
    const distanceToEnd = contentHeight - visibleHeight - offset;
    if (canLoad && distanceToEnd <= LOAD_MORE_THRESHOLD * visibleHeight) onLoadMore();
  };

  const scrollProps = {
    scrollEventThrottle: 16,
    onLayout: ({ nativeEvent }: LayoutChangeEvent) => {
      metrics.current.visibleHeight = nativeEvent.layout.height;
    },
    onContentSizeChange: (_width: number, height: number) => {
      metrics.current.contentHeight = height;
    },
    onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
      const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
      // When the list becomes shorter, its scroll offset may decrease. Do not load more rows then.
      const isScrollingDown = contentOffset.y > metrics.current.offset;
      metrics.current = {
        visibleHeight: layoutMeasurement.height,
        contentHeight: contentSize.height,
        offset: contentOffset.y,
      };
      onScroll(contentOffset.y);
      if (isScrollingDown) loadMoreNearEnd();
    },
    // The user may also try to scroll further at the end, or in a list whose rows all fit on the
    // screen. This fires no scroll event.
    onScrollBeginDrag: loadMoreNearEnd,
  };
  // Browsers report no drag events for lists, so listen to wheel and touch events instead.
  return isWeb
    ? { ...scrollProps, onWheel: loadMoreNearEnd, onTouchMove: loadMoreNearEnd }
    : scrollProps;
}
