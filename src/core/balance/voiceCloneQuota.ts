import { queryOptions } from '@tanstack/react-query';
import { apiClient } from '../api';
import { queryKeys } from '../query';

export interface VoiceProfileStats {
  /** The number of custom voices that the user has saved. */
  currentCount: number;
  /** How many custom voices the user can still create. */
  availableCount?: number;
}

export const getVoiceCloneQuota = () =>
  apiClient.get<VoiceProfileStats>('/v1/voice-profiles/stats');

export const voiceCloneQuotaQuery = queryOptions({
  queryKey: [queryKeys.voiceStats],
  queryFn: getVoiceCloneQuota,
});
