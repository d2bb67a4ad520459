import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect, useMemo } from 'react';
import { queryKeys } from '@/core/query';
import { getCreatorPublicBots, getCreatorPublicProfile } from '@/roles/creators';
import { useCreatorBotPages } from './useCreatorBotPages';

type PublicQueryName = typeof queryKeys.creatorPublicProfile | typeof queryKeys.creatorPublicBots;

/**
 * Returns the options of a query for another creator's page. Each visit loads the data again,
 * because the result is removed from the cache when the user leaves the page. `gcTime: 0` alone is
 * too slow for a quick second visit, and does not remove the result during a request.
 */
function useSingleVisitQueryOptions(name: PublicQueryName, uid: string, isOpen: boolean) {
  const client = useQueryClient();
  const queryKey = useMemo(() => [name, uid], [name, uid]);
  const enabled = isOpen && uid !== '';
  useEffect(() => {
    if (!enabled) return undefined;
    return () => client.removeQueries({ queryKey });
  }, [client, queryKey, enabled]);
  return { queryKey, enabled, staleTime: 0, gcTime: 0 };
}

export function useCreatorPublicProfile(creatorUid = '', enabled = true) {
  const uid = creatorUid.trim();
  const options = useSingleVisitQueryOptions(queryKeys.creatorPublicProfile, uid, enabled);
  return useQuery({ ...options, queryFn: () => getCreatorPublicProfile(uid) });
}

export function useCreatorPublicBots(creatorUid = '', enabled = true) {
  const uid = creatorUid.trim();
  const options = useSingleVisitQueryOptions(queryKeys.creatorPublicBots, uid, enabled);
  return useCreatorBotPages({
    ...options,
    fetchPage: (page) => getCreatorPublicBots({ uid, ...page }),
  });
}
