import { useInfiniteQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { queryKeys } from '@/core/query';
import { getCreatorBots } from './creatorApi';

const PAGE_SIZE = 20;
const MINUTE_MS = 60_000;

interface UseCreatorBotsOptions {
  enabled?: boolean;
  languageCode?: string;
  /** If missing, the hook loads roles of all categories. */
  categoryCodes?: string[];
}

/** Sorts the codes and removes duplicates, so that equal selections share a cache entry. */
function normalizeCategoryCodes(codes: string[] = []): string[] | undefined {
  const uniqueCodes = new Set(codes.map((code) => code.trim()).filter(Boolean));
  return uniqueCodes.size > 0 ? [...uniqueCodes].sort() : undefined;
}

/** Loads the roles that creators have published, page by page. */
export function useCreatorBots({
  enabled = true,
  languageCode,
  categoryCodes,
}: UseCreatorBotsOptions = {}) {
  const codes = normalizeCategoryCodes(categoryCodes);
  const query = useInfiniteQuery({
    queryKey: [queryKeys.creatorRoles, languageCode, codes],
    queryFn: ({ pageParam: loadMoreKey }) =>
      getCreatorBots({ limit: PAGE_SIZE, loadMoreKey, languageCode, categoryCodes: codes }),
    initialPageParam: '',
    getNextPageParam: ({ hasMore, loadMoreKey }) => (hasMore && loadMoreKey) || undefined,
    staleTime: 5 * MINUTE_MS,
    gcTime: 30 * MINUTE_MS,
    enabled,
  });
  const list = useMemo(
    () => query.data?.pages.flatMap(({ bots }) => bots ?? []) ?? [],
    [query.data],
  );

  /**
   * Loads the next page if there is one. Can be called at any time, but does not repeat a failed
   * request: lists call this function after each attempt, so they would never stop.
   */
  const loadMore = async (): Promise<void> => {
    if (!query.hasNextPage || query.isFetchingNextPage || query.isFetchNextPageError) return;
    // With `cancelRefetch: false`, both calls join a running request instead of starting a new one.
    // So wait for a running refresh before loading the next page.
    if (query.isRefetching) await query.refetch({ cancelRefetch: false });
    await query.fetchNextPage({ cancelRefetch: false });
  };
  return { ...query, list, loadMore };
}
