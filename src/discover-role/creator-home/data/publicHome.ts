import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect, useMemo } from 'react';
import { queryKeys } from '@/core/query';
import { getCreatorPublicBots, getCreatorPublicProfile } from '@/roles/creators';
import { useCreatorBotPages } from './useCreatorBotPages';

type PublicQueryName = typeof queryKeys.creatorPublicProfile | typeof queryKeys.creatorPublicBots;

/**
 * Returns the options of a query for another creator's page. Also removes the query's result from
 * the cache when the user leaves the page, so that each visit loads the data again. The option
 * `gcTime: 0` is not enough: it removes the result a moment later, and not during a request, so a
 * quick second visit would show old data.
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

/** Returns the public profile of a creator. */
export function useCreatorPublicProfile(creatorUid = '', enabled = true) {
  const uid = creatorUid.trim();
  const options = useSingleVisitQueryOptions(queryKeys.creatorPublicProfile, uid, enabled);
  return useQuery({ ...options, queryFn: () => getCreatorPublicProfile(uid) });
}

/** Returns the public roles of a creator. */
export function useCreatorPublicBots(creatorUid = '', enabled = true) {
  const uid = creatorUid.trim();
  const options = useSingleVisitQueryOptions(queryKeys.creatorPublicBots, uid, enabled);
  return useCreatorBotPages({
    ...options,
    fetchPage: (page) => getCreatorPublicBots({ uid, ...page }),
  });
}
