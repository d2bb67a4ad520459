import { infiniteQueryOptions, queryOptions } from '@tanstack/react-query';
import { queryClient, queryKeys } from '@/core/query';
import { voiceApi, type VoiceProfile } from '../service/voiceApi';

const PAGE_SIZE = 10;

export const clonedVoicesQuery = infiniteQueryOptions({
  queryKey: [queryKeys.clonedVoices],
  queryFn: ({ pageParam }) => voiceApi.getList({ limit: PAGE_SIZE, loadMoreKey: pageParam }),
  initialPageParam: '',
  // If the server returns a key that was already requested, stop. Otherwise the app would fetch the
  // same pages in an endless loop.
  getNextPageParam: ({ loadMoreKey }, _pages, _key, requestedKeys) =>
    loadMoreKey && !requestedKeys.includes(loadMoreKey) ? loadMoreKey : undefined,
});

export const clonedVoiceStatsQuery = queryOptions({
  queryKey: [queryKeys.voiceStats],
  queryFn: voiceApi.getStats,
});

/*
 * These functions change cached data after a successful request. They first cancel requests for the
 * same data that are still in flight, because their responses would restore the old data.
 */

/**
 * Changes the cached list of the user's cloned voices. Call this only after the list is loaded,
 * because this function would cancel the first request for the list without repeating it.
 */
export async function updateCachedVoices(
  update: (profiles: VoiceProfile[]) => VoiceProfile[],
): Promise<void> {
  const { queryKey } = clonedVoicesQuery;
  await queryClient.cancelQueries({ queryKey });
  queryClient.setQueryData(queryKey, (data) => {
    if (!data) return undefined;
    const pages = data.pages.map((page) => ({ ...page, profiles: update(page.profiles) }));
    return { ...data, pages };
  });
}

export async function decreaseVoiceCountInCache(): Promise<void> {
  const { queryKey } = clonedVoiceStatsQuery;
  await queryClient.cancelQueries({ queryKey });
  queryClient.setQueryData(queryKey, (stats) => {
    if (!stats) return undefined;
    return { ...stats, currentCount: Math.max(0, stats.currentCount - 1) };
  });
}
