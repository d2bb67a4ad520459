import { useEffect, useState } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import { isWeb } from '@/platform/device';

/**
 * The distance to the end of the list at which more rows are loaded, as a fraction of the list's
 * visible height.
 */
const LOAD_MORE_THRESHOLD = 0.2;

/**
 * Stores how a list was scrolled, and decides whether to load more rows. `FlatList` calls
 * `onEndReached` only once near the end of the list, perhaps before the user has scrolled. So this
 * class stores that the end is near.
 */
class ScrollHistory {
  private hasUserScrolled = false;
  /**
   * Whether the list was near its end at the last scroll event. Not updated when rows are added.
   */
  private isNearEnd = false;
  private offset = 0;
  /** The total height of all rows. 0 until the first scroll event. */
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

  /** Records the position after a scroll event, which the user or new rows may have caused. */
  recordPosition({ contentOffset, contentSize, layoutMeasurement }: NativeScrollEvent): void {
    // The scroll bar and the keyboard cause no drag or wheel event, so detect them by the new
    // position. If the height of the rows has changed, ignore the new position, because the new
    // rows may have moved the list.
    const areRowsUnchanged = this.contentHeight === 0 || this.contentHeight === contentSize.height;
    const hasMoved = contentOffset.y !== this.offset && contentOffset.y > 0;
    if (areRowsUnchanged && hasMoved) this.hasUserScrolled = true;

    this.offset = contentOffset.y;
    this.contentHeight = contentSize.height;
    const distanceToEnd = contentSize.height - layoutMeasurement.height - contentOffset.y;
    this.isNearEnd = distanceToEnd <= LOAD_MORE_THRESHOLD * layoutMeasurement.height;
  }

  /**
   * Records which list is shown, and how many rows it has. If the list was replaced or loaded
   * again, no more rows are loaded until the user scrolls again.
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
