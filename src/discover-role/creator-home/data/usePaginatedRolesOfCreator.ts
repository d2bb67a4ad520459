import { useInfiniteQuery, useQueryClient } from '@tanstack/react-query';
import { useCallback, useMemo } from 'react';
import type { CreatorBotPage } from '@/roles/creators';
import { flattenCreatorBotPages, keepFirstCreatorBotPage } from './homeRoles';

const PAGE_SIZE = 10;

interface PaginatedRolesOfCreatorOptions {
  /**
   * The key of the list in the query cache. Pass the same array in each render. A new array would
   * also create a new `refetchFirstPage`, and effects that depend on it would run again.
   */
  queryKey: readonly string[];
  fetchPage: (page: { limit: number; loadMoreKey: string }) => Promise<CreatorBotPage>;
  enabled: boolean;
  /**
   * The time until the list becomes stale, and the time until an unused list is removed from the
   * cache, in milliseconds.
   */
  staleTime: number;
  gcTime: number;
}

export function usePaginatedRolesOfCreator({
  queryKey,
  fetchPage,
  ...options
}: PaginatedRolesOfCreatorOptions) {
  const client = useQueryClient();
  const query = useInfiniteQuery({
    ...options,
    queryKey,
    queryFn: ({ pageParam: loadMoreKey }) => fetchPage({ limit: PAGE_SIZE, loadMoreKey }),
    initialPageParam: '',
    getNextPageParam: ({ hasMore, loadMoreKey }) => (hasMore && loadMoreKey) || undefined,
  });
  const list = useMemo(() => flattenCreatorBotPages(query.data?.pages), [query.data]);

  const refetchFirstPage = useCallback(async () => {
    client.setQueryData(queryKey, keepFirstCreatorBotPage);
    // Use `refetchQueries`, because it cancels a running request for a further page. Otherwise,
    // that page would be appended to the new first page.
    await client.refetchQueries({ queryKey });
  }, [client, queryKey]);

  const { isLoading, isSuccess, isError, isFetching } = query;
  const { hasNextPage, isFetchingNextPage, fetchNextPage } = query;
  return {
    list,
    isLoading,
    isSuccess,
    isError,
    isFetching,
    hasNextPage,
    isFetchingNextPage,
    fetchNextPage,
    refetchFirstPage,
  };
}
