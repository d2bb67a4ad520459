import { apiClient } from '@/core/api';
import { queryKeys } from '@/core/query';

interface VoiceStats {
  /** Voices of their own that the user can still make. */
  availableCount?: number;
}

export const voiceStatsQuery = {
  queryKey: [queryKeys.voiceStats],
  queryFn: () => apiClient.get<VoiceStats>('/v1/voice-profiles/stats'),
};
