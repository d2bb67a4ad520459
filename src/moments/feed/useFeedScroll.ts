import type { FlashListRef } from '@shopify/flash-list';
import { useIsFocused } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { useRouteParams } from '@/core/routes';
import { shouldScrollMomentsToTopAtom, store } from '@/core/state';
import type { MomentItem } from '@/model';

/**
 * The delay before the feed scrolls to a new moment. The list needs this time to render the moment.
 */
const RENDER_DELAY_MS = 100;

/**
 * Scrolls the feed to the top after the user has posted a moment. Also scrolls to a certain moment
 * if the route contains its id. Returns the props for the list.
 */
export function useFeedScroll(moments: readonly MomentItem[]) {
  const list = useRef<FlashListRef<MomentItem>>(null);
  const isFocused = useIsFocused();
  const { momentId } = useRouteParams<{ momentId: string }>();
  /**
   * The last id from the route that the list has scrolled to, stored so that the list scrolls to
   * each moment only once.
   */
  const scrolledToId = useRef<string>(undefined);
  // Whether the first rows are rendered. Before that, the list cannot scroll to an item.
  const [isLoaded, setIsLoaded] = useState(false);
  const { length } = moments;

  useEffect(() => {
    if (!isFocused || length === 0 || !store.get(shouldScrollMomentsToTopAtom)) return undefined;
    const timer = setTimeout(() => {
      list.current?.scrollToOffset({ offset: -1, animated: true });
      store.set(shouldScrollMomentsToTopAtom, false);
    }, RENDER_DELAY_MS);
    return () => clearTimeout(timer);
  }, [isFocused, length]);

  useEffect(() => {
    if (!isLoaded || !momentId || momentId === scrolledToId.current) return;
    const index = moments.findIndex(({ id }) => id === momentId);
    if (index < 0) return;
    scrolledToId.current = momentId;
    list.current
      ?.scrollToIndex({ index, animated: true, viewPosition: 0 })
      .catch(() => list.current?.scrollToOffset({ offset: 0, animated: true }));
  }, [isLoaded, momentId, moments]);

  return { ref: list, onLoad: () => setIsLoaded(true) };
}
