import { useQuery } from '@tanstack/react-query';
import { apiClient } from '@/core/api';
import { queryKeys } from '@/core/query';
import { refreshGroups } from './refreshGroups';

const FRESH_FOR_MS = 30_000;

/** Mounted by the list of chats, from which time on the device has the groups of the server. */
export const useGroupConversations = () =>
  useQuery({
    queryKey: [queryKeys.groupConversations, apiClient.getEnv()],
    // It merges each answer itself, once, also one that equals the last.
    queryFn: refreshGroups,
    staleTime: FRESH_FOR_MS,
    refetchOnWindowFocus: false,
    refetchOnReconnect: false,
  });
