import { useEffect, useRef, useState } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import { isWeb } from '@/platform/device';

/**
 * The distance to the end of the list at which more rows are loaded, as a fraction of the list's
 * visible height.
 */
export const LOAD_MORE_THRESHOLD = 0.2;

/**
 * Stores how a list was scrolled, and decides whether to load more rows. `FlatList` reports each
 * end only once, perhaps before the user has scrolled. Therefore, this class also stores that the
 * end was reached.
 */
class ScrollHistory {
  private hasUserScrolled = false;
  private isNearEnd = false;
  private offset = 0;
  /** The total height of all rows. 0 until the first scroll event. */
  private contentHeight = 0;

  shouldLoadMore(): boolean {
    return this.hasUserScrolled && this.isNearEnd;
  }

  recordUserScroll(): void {
    this.hasUserScrolled = true;
  }

  recordEnd(): void {
    this.isNearEnd = true;
  }

  /** Handles a scroll event. The event may come from the user or from a change of the rows. */
  recordPosition({ contentOffset, contentSize, layoutMeasurement }: NativeScrollEvent): void {
    const areRowsUnchanged = this.contentHeight === 0 || this.contentHeight === contentSize.height;
    const hasMoved = contentOffset.y !== this.offset && contentOffset.y > 0;
    if (areRowsUnchanged && hasMoved) this.hasUserScrolled = true;

    this.offset = contentOffset.y;
    this.contentHeight = contentSize.height;
    const distanceToEnd = contentSize.height - layoutMeasurement.height - contentOffset.y;
    this.isNearEnd = distanceToEnd <= LOAD_MORE_THRESHOLD * layoutMeasurement.height;
  }

  /** Loads no more rows until the user scrolls again. Called when the list shows other rows. */
  waitForUser(): void {
    this.hasUserScrolled = false;
  }
}

interface LoadMoreOptions {
  /**
   * Identifies the list. After a change of this id, no more rows are loaded until the user scrolls
   * again.
   */
  listId: string;
  rowCount: number;
  /** Whether there are more rows to load, and no request is in flight. */
  canLoad: boolean;
  onLoadMore: () => void;
  onScroll: (offset: number) => void;
}

/**
 * Returns the scroll props of a list that loads more rows near its end, but only after the user has
 * scrolled. Without this condition, a short list would load all pages immediately.
 */
export function useLoadMoreAfterScroll(options: LoadMoreOptions) {
  const { listId, rowCount, canLoad, onLoadMore, onScroll } = options;
  const [history] = useState(() => new ScrollHistory());

  useEffect(() => {
    history.waitForUser();
  }, [history, listId]);

  const previousRowCount = useRef(rowCount);
  useEffect(() => {
    // The number of rows decreases only when the list is loaded again from the first page.
    const isLoadedAgain = rowCount < previousRowCount.current;
    previousRowCount.current = rowCount;
    if (isLoadedAgain) history.waitForUser();
  }, [history, rowCount]);

  const loadMoreIfNeeded = () => {
    if (canLoad && history.shouldLoadMore()) onLoadMore();
  };
  const handleUserScroll = () => {
    history.recordUserScroll();
    loadMoreIfNeeded();
  };
  const scrollProps = {
    scrollEventThrottle: 16,
    onScrollBeginDrag: handleUserScroll,
    onMomentumScrollBegin: handleUserScroll,
    onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
      history.recordPosition(nativeEvent);
      onScroll(nativeEvent.contentOffset.y);
      loadMoreIfNeeded();
    },
    onEndReached: () => {
      history.recordEnd();
      loadMoreIfNeeded();
    },
  };
  // Browsers report no drag events for lists, so listen to wheel and touch events instead.
  return isWeb
    ? { ...scrollProps, onWheel: handleUserScroll, onTouchMove: handleUserScroll }
    : scrollProps;
}
