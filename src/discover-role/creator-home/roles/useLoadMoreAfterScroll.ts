import { useEffect, useState } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import { isWeb } from '@/platform/device';

/**
 * The distance to the end of the list at which more rows are loaded, as a fraction of the list's
 * visible height.
 */
const LOAD_MORE_THRESHOLD = 0.2;

/**
 * Decides when a list loads more rows: near its end, but only after the user has scrolled.
 * `FlatList` may report the end before the user scrolls and then does not report the end again, so
 * this class stores the report for later.
 */
class ScrollHistory {
  private hasUserScrolled = false;
  /** Whether the list was near its end at the last `onScroll` or `onEndReached` event. */
  private isNearEnd = false;
  private offset = 0;
  /** The total height of all rows at the last scroll event. Initially 0. */
  private contentHeight = 0;
  private listId = '';
  private rowCount = 0;

  shouldLoadMore(): boolean {
    return this.hasUserScrolled && this.isNearEnd;
  }

  recordUserScroll(): void {
    this.hasUserScrolled = true;
  }

  recordEnd(): void {
    this.isNearEnd = true;
  }

  /** Records the scroll position, and detects whether the user has scrolled. */
  recordPosition({ contentOffset, contentSize, layoutMeasurement }: NativeScrollEvent): void {
    // Detect scrolling with the scroll bar or the keyboard, which fires no drag or wheel event. If
    // the rows have changed, ignore the new position, because new rows can also move the list.
    const areRowsUnchanged = this.contentHeight === 0 || this.contentHeight === contentSize.height;
    const hasMoved = contentOffset.y !== this.offset && contentOffset.y > 0;
    if (areRowsUnchanged && hasMoved) this.hasUserScrolled = true;

    this.offset = contentOffset.y;
    this.contentHeight = contentSize.height;
    const distanceToEnd = contentSize.height - layoutMeasurement.height - contentOffset.y;
    this.isNearEnd = distanceToEnd <= LOAD_MORE_THRESHOLD * layoutMeasurement.height;
  }

  /**
   * Call this whenever the rows change. A new or reloaded list loads its next page only after the
   * user has scrolled.
   */
  recordRows(listId: string, rowCount: number): void {
    // The number of rows only decreases if the list was loaded again from its first page.
    const isLoadedAgain = rowCount < this.rowCount;
    if (listId !== this.listId || isLoadedAgain) this.hasUserScrolled = false;
    this.listId = listId;
    this.rowCount = rowCount;
  }
}

interface LoadMoreOptions {
  /**
   * The id of the list. When the id changes, no more rows are loaded until the user scrolls again.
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
    history.recordRows(listId, rowCount);
  }, [history, listId, rowCount]);

  const loadMoreIfNeeded = () => {
    if (canLoad && history.shouldLoadMore()) onLoadMore();
  };
  const handleUserScroll = () => {
    history.recordUserScroll();
    loadMoreIfNeeded();
  };
  const scrollProps = {
    onEndReachedThreshold: LOAD_MORE_THRESHOLD,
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
