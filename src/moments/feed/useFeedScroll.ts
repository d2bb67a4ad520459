import type { FlashListRef } from '@shopify/flash-list';
import { useIsFocused } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { useRouteParams } from '@/core/routes';
import { atomStore, shouldScrollMomentsToTopAtom, useAtomValue } from '@/core/state';
import type { MomentItem } from '@/model';

/** The delay before the feed scrolls to a new post. The list needs this time to render the post. */
const SCROLL_DELAY_MS = 100;

/**
 * Scrolls the feed to the user's new post, or else to the moment whose id is in the route. Scrolls
 * only once to each moment, so that the user can scroll away. Returns the props for the list.
 */
export function useFeedScroll(moments: readonly MomentItem[]) {
  const list = useRef<FlashListRef<MomentItem>>(null);
  /** Whether the first rows are rendered. Before that, the list cannot scroll to a moment. */
  const [isLoaded, setIsLoaded] = useState(false);

  const isFocused = useIsFocused();
  const hasNewPost = useAtomValue(shouldScrollMomentsToTopAtom);
  useEffect(() => {
    if (!isFocused || !hasNewPost) return undefined;
    const timer = setTimeout(() => {
      // Scroll to -1 instead of 0, because iPhones ignore a scroll to the offset that the list
      // already has.
      list.current?.scrollToOffset({ offset: -1, animated: true });
      atomStore.set(shouldScrollMomentsToTopAtom, false);
    }, SCROLL_DELAY_MS);
    return () => clearTimeout(timer);
  }, [isFocused, hasNewPost]);

  const { momentId } = useRouteParams<{ momentId: string }>();
  /**
   * The last `momentId` that was handled: the list has scrolled to this moment, or to a new post
   * instead.
   */
  const handledMomentId = useRef<string>(undefined);
  useEffect(() => {
    // Skip the moment in the route, because the feed scrolls to the user's new post instead.
    if (hasNewPost) handledMomentId.current = momentId;
    if (!isLoaded || !momentId || momentId === handledMomentId.current) return;
    const index = moments.findIndex(({ id }) => id === momentId);
    if (index < 0) return;
    handledMomentId.current = momentId;
    // `scrollToIndex` fails if the list does not know the position of the moment yet. In this case,
    // scroll to the newest moments at the top.
    list.current
      ?.scrollToIndex({ index, animated: true, viewPosition: 0 })
      .catch(() => list.current?.scrollToOffset({ offset: 0, animated: true }));
  }, [hasNewPost, isLoaded, momentId, moments]);

  return { ref: list, onLoad: () => setIsLoaded(true) };
}
