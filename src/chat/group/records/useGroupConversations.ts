import { useQuery } from '@tanstack/react-query';
import { apiClient } from '@/core/api';
import { queryKeys } from '@/core/query';
import { refreshGroups } from './refreshGroups';

const STALE_TIME_MS = 30_000;

/** Refreshes the groups on this device, and returns the state of that request. */
export const useGroupConversations = () =>
  useQuery({
    queryKey: [queryKeys.groupConversations, apiClient.getEnv()],
    // `refreshGroups` stores the groups, so the cached response itself is not used.
    queryFn: refreshGroups,
    staleTime: STALE_TIME_MS,
    refetchOnWindowFocus: false,
    refetchOnReconnect: false,
  });
