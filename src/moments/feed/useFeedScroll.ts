import type { FlashListRef } from '@shopify/flash-list';
import { useIsFocused } from 'expo-router';
import { useEffect, useRef, useState, type RefObject } from 'react';
import { useRouteParams } from '@/core/routes';
import { shouldScrollMomentsToTopAtom, store } from '@/core/state';
import type { MomentItem } from '@/model';

/** The delay before the feed scrolls to a new post. The list needs this time to render the post. */
const RENDER_DELAY_MS = 100;

type FeedList = RefObject<FlashListRef<MomentItem> | null>;

/** Scrolls the feed to the top when the user returns after posting a moment. */
function useScrollToNewPost(list: FeedList, momentCount: number): void {
  const isFocused = useIsFocused();
  useEffect(() => {
    if (!isFocused || momentCount === 0) return undefined;
    // Do not subscribe to this atom. If the posting ends while the user is reading the feed, the
    // feed must not scroll.
    const shouldScroll = store.get(shouldScrollMomentsToTopAtom);
    if (!shouldScroll) return undefined;
    const timer = setTimeout(() => {
      // Scroll to -1 instead of 0, because iPhones ignore a scroll to the offset that the list
      // already has.
      list.current?.scrollToOffset({ offset: -1, animated: true });
      store.set(shouldScrollMomentsToTopAtom, false);
    }, RENDER_DELAY_MS);
    return () => clearTimeout(timer);
  }, [list, isFocused, momentCount]);
}

/** Scrolls the feed once to the moment whose id is in the route, when the feed contains it. */
function useScrollToRouteMoment(
  list: FeedList,
  moments: readonly MomentItem[],
  isLoaded: boolean,
): void {
  const { momentId } = useRouteParams<{ momentId: string }>();
  const scrolledToId = useRef<string>(undefined);
  useEffect(() => {
    if (!isLoaded || !momentId || momentId === scrolledToId.current) return;
    const index = moments.findIndex(({ id }) => id === momentId);
    if (index < 0) return;
    scrolledToId.current = momentId;
    list.current
      ?.scrollToIndex({ index, animated: true, viewPosition: 0 })
      .catch(() => list.current?.scrollToOffset({ offset: 0, animated: true }));
  }, [list, isLoaded, momentId, moments]);
}

/**
 * Scrolls the feed to a moment that the user has just posted, or whose id is in the route. Returns
 * the props for the list.
 */
export function useFeedScroll(moments: readonly MomentItem[]) {
  const list = useRef<FlashListRef<MomentItem>>(null);
  // Whether the first rows are rendered. Before that, the list cannot scroll to an item.
  const [isLoaded, setIsLoaded] = useState(false);
  useScrollToNewPost(list, moments.length);
  useScrollToRouteMoment(list, moments, isLoaded);
  return { ref: list, onLoad: () => setIsLoaded(true) };
}
