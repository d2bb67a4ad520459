import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { queryKeys } from '@/core/query';
import { getCreatorPublicBots, getCreatorPublicProfile } from '@/roles/creators';
import { useCreatorBotPages } from './useCreatorBotPages';

/** Loads the pages of other creators again at each visit, instead of keeping them in the cache. */
const WITHOUT_CACHE = { staleTime: 0, gcTime: 0 };

type PublicQueryName = typeof queryKeys.creatorPublicProfile | typeof queryKeys.creatorPublicBots;

function useRemoveQueryAfterVisit(name: PublicQueryName, uid: string, isEnabled: boolean) {
  const client = useQueryClient();
  useEffect(() => {
    if (!isEnabled) return undefined;
    return () => client.removeQueries({ queryKey: [name, uid] });
  }, [client, name, uid, isEnabled]);
}

/** Returns the public profile of a creator. */
export function useCreatorPublicProfile(creatorUid?: string, enabled = true) {
  const uid = creatorUid?.trim() ?? '';
  const isEnabled = enabled && uid !== '';
  const query = useQuery({
    ...WITHOUT_CACHE,
    queryKey: [queryKeys.creatorPublicProfile, uid],
    queryFn: () => getCreatorPublicProfile(uid),
    enabled: isEnabled,
  });
  useRemoveQueryAfterVisit(queryKeys.creatorPublicProfile, uid, isEnabled);
  return query;
}

/** Returns the public roles of a creator. */
export function useCreatorPublicBots(creatorUid?: string, enabled = true) {
  const uid = creatorUid?.trim() ?? '';
  const isEnabled = enabled && uid !== '';
  const pages = useCreatorBotPages({
    ...WITHOUT_CACHE,
    name: queryKeys.creatorPublicBots,
    uid,
    fetchPage: (page) => getCreatorPublicBots({ uid, ...page }),
    enabled: isEnabled,
  });
  useRemoveQueryAfterVisit(queryKeys.creatorPublicBots, uid, isEnabled);
  return pages;
}
