import { MIN_BALANCE_FOR_VOICE } from '@/ai';
import { queryClient, queryKeys } from '@/core/query';
import { getMinBalanceForVoice } from '@/core/remote-config';

const queryKey = [queryKeys.minBalanceForVoice];

/** Asks what the balance has to exceed for a recording, unless that is known. It never rejects. */
export const loadVoiceMinimum = (): Promise<void> =>
  queryClient.prefetchQuery({ queryKey, queryFn: getMinBalanceForVoice, staleTime: Infinity });

export const getVoiceMinimum = (): number =>
  queryClient.getQueryData<number>(queryKey) ?? MIN_BALANCE_FOR_VOICE;
