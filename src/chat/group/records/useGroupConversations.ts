import { useQuery } from '@tanstack/react-query';
import { apiClient } from '@/core/api';
import { queryKeys } from '@/core/query';
import { refreshGroups } from './refreshGroups';

const STALE_TIME_MS = 30_000;

/** Refreshes the groups on this device, and returns the state of the request. */
export const useGroupConversations = () =>
  useQuery({
    queryKey: [queryKeys.groupConversations, apiClient.getEnv()],
    // `refreshGroups` stores the groups in an atom. Components read the atom, not the data of this
    // query.
    queryFn: refreshGroups,
    staleTime: STALE_TIME_MS,
    refetchOnWindowFocus: false,
    refetchOnReconnect: false,
  });
