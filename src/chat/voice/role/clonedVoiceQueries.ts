import { queryOptions } from '@tanstack/react-query';
import { voiceCloneQuotaQuery } from '@/core/balance';
import { queryClient, queryKeys } from '@/core/query';
import { fetchClonedVoices } from '../service/fetchClonedVoices';
import type { VoiceProfile } from '../service/voiceApi';

export const clonedVoicesQuery = queryOptions({
  queryKey: [queryKeys.clonedVoices],
  queryFn: fetchClonedVoices,
});

/**
 * Updates the cached voices after the server has accepted a change. Also fetches the voices and
 * their number again, because responses that are still in flight may contain the old data.
 */
export function updateCachedVoices(update: (voices: VoiceProfile[]) => VoiceProfile[]): void {
  queryClient.setQueryData(clonedVoicesQuery.queryKey, (voices) => voices && update(voices));
  void queryClient.invalidateQueries({ queryKey: clonedVoicesQuery.queryKey });
  void queryClient.invalidateQueries(voiceCloneQuotaQuery);
}
