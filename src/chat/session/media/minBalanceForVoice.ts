import { MIN_BALANCE_FOR_VOICE } from '@/ai';
import { queryClient, queryKeys } from '@/core/query';
import { getMinBalanceForVoice } from '@/core/remote-config';

const queryKey = [queryKeys.minBalanceForVoice];

/** Fetches the minimum balance for sending recordings, unless it is cached. Never rejects. */
export const prefetchMinBalanceToSendRecordings = (): Promise<void> =>
  queryClient.prefetchQuery({ queryKey, queryFn: getMinBalanceForVoice, staleTime: Infinity });

export const getMinBalanceToSendRecordings = (): number =>
  queryClient.getQueryData<number>(queryKey) ?? MIN_BALANCE_FOR_VOICE;
