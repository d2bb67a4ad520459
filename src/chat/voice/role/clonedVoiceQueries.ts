import type { InfiniteData } from '@tanstack/react-query';
import { queryClient, queryKeys } from '@/core/query';
import {
  voiceApi,
  type VoiceProfile,
  type VoiceProfilePage,
  type VoiceProfileStats,
} from '../service/voiceApi';

const PAGE_SIZE = 10;
const CLONED_VOICES_QUERY_KEY = [queryKeys.clonedVoices];

export const clonedVoicesQuery = {
  queryKey: CLONED_VOICES_QUERY_KEY,
  queryFn: ({ pageParam }: { pageParam: string }) =>
    voiceApi.getList({ limit: PAGE_SIZE, loadMoreKey: pageParam }),
  initialPageParam: '',
  getNextPageParam: ({ loadMoreKey }: VoiceProfilePage) => loadMoreKey || undefined,
};

export const clonedVoiceStatsQuery = {
  queryKey: [queryKeys.voiceStats],
  queryFn: voiceApi.getStats,
};

/** Changes the cached list of the user's cloned voices. */
export async function updateCachedVoices(
  update: (profiles: VoiceProfile[]) => VoiceProfile[],
): Promise<void> {
  // Cancel requests for the list that are still in flight, because their responses would replace
  // the updated list with an old one.
  await queryClient.cancelQueries({ queryKey: CLONED_VOICES_QUERY_KEY });
  queryClient.setQueryData<InfiniteData<VoiceProfilePage, string>>(
    CLONED_VOICES_QUERY_KEY,
    (data) => {
      if (!data) return undefined;
      const pages = data.pages.map((page) => ({ ...page, profiles: update(page.profiles) }));
      return { ...data, pages };
    },
  );
}

export const decreaseCachedVoiceCount = (): void => {
  queryClient.setQueryData<VoiceProfileStats>(clonedVoiceStatsQuery.queryKey, (stats) => {
    if (!stats) return undefined;
    return { ...stats, currentCount: Math.max(0, stats.currentCount - 1) };
  });
};
