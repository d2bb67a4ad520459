import { useInfiniteQuery } from '@tanstack/react-query';
import { useFocusEffect } from 'expo-router';
import { useCallback, useMemo, useRef } from 'react';
import { useProfile } from '@/core/profile';
import { queryKeys } from '@/core/query';
import { contactsAtom, useAtomValue } from '@/core/state';
import {
  convertServerFavoriteToItem,
  getFavoritesByCurrentType,
  withSenderInfo,
  type FavoritesRequest,
} from '@/store/favorites';

const PAGE_SIZE = 20;

/** The kept messages of one kind or all, in the server's order, read anew on each return. */
export function useFavorites(type: FavoritesRequest['type']) {
  const query = useInfiniteQuery({
    queryKey: [queryKeys.favorites, 'current-type', type ?? 'all'],
    queryFn: ({ pageParam }) =>
      getFavoritesByCurrentType({ limit: PAGE_SIZE, loadMoreKey: pageParam, type }),
    initialPageParam: undefined as string | undefined,
    getNextPageParam: ({ hasMore, loadMoreKey }, _pages, _key, askedFor) =>
      // A key that comes again would lead in a circle.
      hasMore && loadMoreKey && !askedFor.includes(loadMoreKey) ? loadMoreKey : undefined,
    retry: false,
    staleTime: 0,
    gcTime: 0,
    refetchOnMount: 'always',
    refetchOnWindowFocus: false,
  });
  const { data, refetch } = query;

  const hasBeenSeen = useRef(false);
  useFocusEffect(
    useCallback(() => {
      if (hasBeenSeen.current) void refetch();
      hasBeenSeen.current = true;
    }, [refetch]),
  );

  const contacts = useAtomValue(contactsAtom);
  const { profile } = useProfile();
  const items = useMemo(() => {
    const records = data?.pages.flatMap(({ favorites }) => favorites) ?? [];
    // What is kept while the list is read moves the others on to the next page.
    const unique = new Map(records.map((record) => [record.id, record]));
    return [...unique.values()].map((record) =>
      withSenderInfo(convertServerFavoriteToItem(record), contacts, profile),
    );
  }, [data, contacts, profile]);
  return { ...query, items };
}
