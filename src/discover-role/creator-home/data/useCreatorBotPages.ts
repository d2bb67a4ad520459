import { useInfiniteQuery, useQueryClient } from '@tanstack/react-query';
import { useCallback, useMemo } from 'react';
import type { queryKeys } from '@/core/query';
import type { CreatorBotPage } from '@/roles/creators';
import { flattenCreatorBotPages, keepFirstCreatorBotPage } from './homeRoles';

const PAGE_SIZE = 10;

interface CreatorBotPagesOptions {
  /**
   * The name of the list in the query cache. Lists of other creators are also identified by the
   * creator's id, `uid`.
   */
  name: keyof typeof queryKeys;
  uid?: string;
  fetchPage: (page: { limit: number; loadMoreKey: string }) => Promise<CreatorBotPage>;
  enabled: boolean;
  /**
   * The time until the list becomes stale, and the time until an unused list is removed from the
   * cache, in milliseconds.
   */
  staleTime: number;
  gcTime: number;
}

/** Returns a creator's roles, which are loaded page by page. */
export function useCreatorBotPages({ name, uid, fetchPage, ...options }: CreatorBotPagesOptions) {
  const client = useQueryClient();
  const queryKey = useMemo(() => (uid === undefined ? [name] : [name, uid]), [name, uid]);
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
    // Cancels a request for a further page as well. Otherwise that page would be appended to the
    // new first page.
    await client.refetchQueries({ queryKey });
  }, [client, queryKey]);

  return { ...query, list, refetchFirstPage };
}
