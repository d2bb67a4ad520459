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
  return { ...query, list };
}
