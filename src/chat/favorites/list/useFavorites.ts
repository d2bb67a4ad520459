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

/**
 * Loads the user's favourites page by page. After a failed request, `items` still contains the
 * pages that were loaded before.
 */
export function useFavorites(type: FavoritesRequest['type']) {
  const query = useInfiniteQuery({
    queryKey: [queryKeys.favorites, 'current-type', type ?? 'all'],
    queryFn: ({ pageParam, signal }) =>
      getFavoritesByCurrentType({ limit: PAGE_SIZE, loadMoreKey: pageParam, type }, signal),
    initialPageParam: undefined as string | undefined,
    getNextPageParam: ({ hasMore, loadMoreKey }, _pages, _lastPageParam, allPageParams) =>
      // If the server returns a key that was already requested, stop. Otherwise the app would fetch
      // the same pages in an endless loop.
      hasMore && loadMoreKey && !allPageParams.includes(loadMoreKey) ? loadMoreKey : undefined,
    retry: false,
    // Do not cache pages between visits, because favourites may have been added in a chat or on
    // another device.
    staleTime: 0,
    gcTime: 0,
    refetchOnMount: 'always',
    refetchOnWindowFocus: false,
  });
  const { data, refetch } = query;
  useRefetchOnReturn(refetch);

  const contacts = useAtomValue(contactsAtom);
  const { profile } = useProfile();
  const items = useMemo(() => {
    const records = data?.pages.flatMap(({ favorites }) => favorites) ?? [];
    // Remove duplicates. If the user adds a favourite between two requests, the second page can
    // repeat an item of the first page.
    const unique = new Map(records.map((record) => [record.id, record]));
    return [...unique.values()].map((record) =>
      withSenderInfo(convertServerFavoriteToItem(record), contacts, profile),
    );
  }, [data, contacts, profile]);
  const { isFetching, isFetchingNextPage, hasNextPage, fetchNextPage } = query;
  return {
    items,
    /**
     * Whether `items` is empty because favourites are still loading. Also true during a request
     * after the user has removed all loaded favourites, if the server has more.
     */
    isLoading: query.isLoading || (isFetching && hasNextPage && items.length === 0),
    isError: query.isError,
    hasMore: hasNextPage,
    isLoadingMore: isFetchingNextPage,
    loadMore() {
      if (hasNextPage && !isFetching) void fetchNextPage();
    },
    reload: () => void refetch(),
  };
}

/**
 * Refetches the data when the user returns to the screen, which stays mounted while another screen
 * covers it. Refetches all loaded pages, so that the list keeps its scroll position.
 */
function useRefetchOnReturn(refetch: () => Promise<unknown>): void {
  const hasHadFocus = useRef(false);
  useFocusEffect(
    useCallback(() => {
      if (hasHadFocus.current) void refetch();
      hasHadFocus.current = true;
    }, [refetch]),
  );
}
