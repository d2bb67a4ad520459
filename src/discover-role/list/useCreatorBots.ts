import { useInfiniteQuery } from '@tanstack/react-query';
import { apiClient } from '@/core/api';
import { queryKeys } from '@/core/query';
import type { BotPage } from '@/roles';

const PAGE_SIZE = 20;
const MINUTE = 60_000;

interface CreatorBotsOptions {
  languageCode: string;
  /** Without any, the roles of all categories. */
  categoryCodes: string[];
}

/** The roles that creators have published, in one language. */
export function useCreatorBots({ languageCode, categoryCodes }: CreatorBotsOptions) {
  const query = useInfiniteQuery({
    queryKey: [queryKeys.creatorRoles, languageCode, categoryCodes],
    queryFn: ({ pageParam }) =>
      apiClient.post<BotPage>('/v1/bot/creator/paginate', {
        limit: PAGE_SIZE,
        loadMoreKey: pageParam,
        languageCode,
        ...(categoryCodes.length > 0 && { categoryCodes }),
      }),
    initialPageParam: '',
    getNextPageParam: ({ hasMore, loadMoreKey }) => (hasMore && loadMoreKey) || undefined,
    staleTime: 5 * MINUTE,
    gcTime: 30 * MINUTE,
  });
  return { ...query, list: query.data?.pages.flatMap(({ bots }) => bots ?? []) ?? [] };
}
