import { useInfiniteQuery, useQueryClient } from '@tanstack/react-query';
import { useMemo } from 'react';
import type { CreatorBotPage } from '@/roles/creators';
import { flattenCreatorBotPages, keepFirstCreatorBotPage } from './homeRoles';

const PAGE_SIZE = 10;

interface PaginatedRolesOfCreatorOptions {
  queryKey: readonly string[];
  fetchPage: (page: { limit: number; loadMoreKey: string }) => Promise<CreatorBotPage>;
  enabled: boolean;
  /** In milliseconds. */
  staleTime: number;
  /** In milliseconds. */
  gcTime: number;
}

/** Loads a creator's roles, page by page. */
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

  /** Removes all pages except the first, and loads the first page again. Never rejects. */
  const refetchFirstPage = async () => {
    client.setQueryData(queryKey, keepFirstCreatorBotPage);
    // `refetch` cancels a running request for a further page, which would otherwise be appended to
    // the new first page.
    await query.refetch();
  };

  // Read only the fields that the screen needs, because React Query re-renders the screen when one
  // of these fields changes.
  return {
    list,
    isLoading: query.isLoading,
    isError: query.isError,
    isFetching: query.isFetching,
    isFetchingNextPage: query.isFetchingNextPage,
    hasNextPage: query.hasNextPage,
    fetchNextPage: query.fetchNextPage,
    refetchFirstPage,
  };
}
