import { queryOptions } from '@tanstack/react-query';
import { queryClient, queryKeys } from '@/core/query';
import { fetchClonedVoices } from '../service/fetchClonedVoices';
import { voiceApi, type VoiceProfile } from '../service/voiceApi';

export const clonedVoicesQuery = queryOptions({
  queryKey: [queryKeys.clonedVoices],
  queryFn: fetchClonedVoices,
});

export const clonedVoiceStatsQuery = queryOptions({
  queryKey: [queryKeys.voiceStats],
  queryFn: voiceApi.getStats,
});

/**
 * Updates the cached voices after the server has accepted a change. Also fetches the voices and
 * their number again, because responses that are still in flight may contain the old data.
 */
export function updateCachedVoices(update: (voices: VoiceProfile[]) => VoiceProfile[]): void {
  queryClient.setQueryData(clonedVoicesQuery.queryKey, (voices) => voices && update(voices));
  void queryClient.invalidateQueries({ queryKey: clonedVoicesQuery.queryKey });
  void queryClient.invalidateQueries({ queryKey: clonedVoiceStatsQuery.queryKey });
}
