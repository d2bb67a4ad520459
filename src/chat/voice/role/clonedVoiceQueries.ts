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
 * Shows a change of the user's cloned voices that the server has accepted. Also fetches the voices
 * and their number again, because responses that are still on their way may be older than the
 * change.
 */
export function updateCachedVoices(update: (voices: VoiceProfile[]) => VoiceProfile[]): void {
  queryClient.setQueryData(clonedVoicesQuery.queryKey, (voices) => voices && update(voices));
  void queryClient.invalidateQueries({ queryKey: clonedVoicesQuery.queryKey });
  void queryClient.invalidateQueries({ queryKey: clonedVoiceStatsQuery.queryKey });
}
