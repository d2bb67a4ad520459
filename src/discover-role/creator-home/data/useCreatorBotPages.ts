import { useInfiniteQuery, useQueryClient } from '@tanstack/react-query';
import { useCallback, useMemo } from 'react';
import type { queryKeys } from '@/core/query';
import type { CreatorBotPage } from '@/roles/creators';
import { flattenCreatorBotPages, keepFirstCreatorBotPage } from './homeRoles';

const PAGE_SIZE = 10;

interface CreatorBotPagesOptions {
  /** Its name in the cache, and whose list it is, unless it is the user's own. */
  name: keyof typeof queryKeys;
  uid?: string;
  read: (page: { limit: number; loadMoreKey: string }) => Promise<CreatorBotPage>;
  enabled: boolean;
  /** How long the list counts as new, and how long it is kept without a screen, in ms. */
  staleTime: number;
  gcTime: number;
}

/** The roles of one creator, page by page. */
export function useCreatorBotPages({ name, uid, read, ...options }: CreatorBotPagesOptions) {
  const client = useQueryClient();
  const queryKey = useMemo(() => (uid === undefined ? [name] : [name, uid]), [name, uid]);
  const query = useInfiniteQuery({
    ...options,
    queryKey,
    queryFn: ({ pageParam: loadMoreKey }) => read({ limit: PAGE_SIZE, loadMoreKey }),
    initialPageParam: '',
    getNextPageParam: ({ hasMore, loadMoreKey }) => (hasMore && loadMoreKey) || undefined,
  });
  const list = useMemo(() => flattenCreatorBotPages(query.data?.pages), [query.data]);

  const refetchFirstPage = useCallback(async () => {
    client.setQueryData(queryKey, keepFirstCreatorBotPage);
    // This also ends the reading of a further page, which would land behind the new first one.
    await client.refetchQueries({ queryKey });
  }, [client, queryKey]);

  return { ...query, list, refetchFirstPage };
}
