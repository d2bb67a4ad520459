import { useEffect, useRef, useState } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import { isWeb } from '@/platform/device';

/** The distance to the end at which more rows are loaded, relative to the height of the list. */
export const LOAD_MORE_THRESHOLD = 0.2;

/**
 * Remembers how a list was scrolled, and decides whether to load more rows. `FlatList` reports each
 * end only once, perhaps before the user has scrolled, so the end is remembered, too.
 */
class ScrollHistory {
  private hasUserScrolled = false;
  private isNearEnd = false;
  private offset = 0;
  /** The height of all rows. 0 until the first scroll event. */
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

  /** Handles a scroll event, which the user or a change of the rows has caused. */
  recordPosition({ contentOffset, contentSize, layoutMeasurement }: NativeScrollEvent): void {
    const areRowsUnchanged = this.contentHeight === 0 || this.contentHeight === contentSize.height;
    const hasMoved = contentOffset.y !== this.offset && contentOffset.y > 0;
    if (areRowsUnchanged && hasMoved) this.hasUserScrolled = true;

    this.offset = contentOffset.y;
    this.contentHeight = contentSize.height;
    const distanceToEnd = contentSize.height - layoutMeasurement.height - contentOffset.y;
    this.isNearEnd = distanceToEnd <= LOAD_MORE_THRESHOLD * layoutMeasurement.height;
  }

  /** Waits for the user to scroll again, because the list shows other rows now. */
  waitForUser(): void {
    this.hasUserScrolled = false;
  }
}

interface LoadMoreOptions {
  /** Identifies the list. With another id, the hook waits for the user to scroll again. */
  listId: string;
  rowCount: number;
  /** Whether there are more rows, and none are being loaded. */
  canLoad: boolean;
  onLoadMore: () => void;
  /** Called with each new scroll offset. */
  onScroll: (offset: number) => void;
}

/**
 * Returns the scroll props of a list that loads more rows near its end, but only after the user has
 * scrolled. Otherwise, a short list would load page after page by itself.
 */
export function useLoadMoreAfterScroll(options: LoadMoreOptions) {
  const { listId, rowCount, canLoad, onLoadMore, onScroll } = options;
  const [history] = useState(() => new ScrollHistory());

  useEffect(() => {
    history.waitForUser();
  }, [history, listId]);

  const previousRowCount = useRef(rowCount);
  useEffect(() => {
    // The list only becomes shorter when it is loaded again from the first page.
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
  // Browsers do not report drags.
  return isWeb
    ? { ...scrollProps, onWheel: handleUserScroll, onTouchMove: handleUserScroll }
    : scrollProps;
}
