import type { FlashListRef } from '@shopify/flash-list';
import { useIsFocused } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { useRouteParams } from '@/core/routes';
import { shouldScrollMomentsToTopAtom, store } from '@/core/state';
import type { MomentItem } from '@/model';

/** The time that the list needs to render a new moment. */
const RENDER_DELAY_MS = 100;

/**
 * Scrolls the feed to the top after the user has posted a moment, and to the moment with the id
 * from the route's parameters. Returns the props for the list.
 */
export function useFeedScroll(moments: readonly MomentItem[]) {
  const list = useRef<FlashListRef<MomentItem>>(null);
  const isFocused = useIsFocused();
  const { momentId } = useRouteParams<{ momentId: string }>();
  /**
   * The id from the route to which the list has already scrolled, so that it scrolls there only
   * once.
   */
  const scrolledToId = useRef<string>(undefined);
  // The list cannot scroll to an item before its first rows are rendered.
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
