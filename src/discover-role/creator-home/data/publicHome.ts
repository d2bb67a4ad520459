import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { queryKeys } from '@/core/query';
import { getCreatorPublicBots, getCreatorPublicProfile } from '@/roles/creators';
import { useCreatorBotPages } from './useCreatorBotPages';

/** The home of another creator is loaded at each visit, and is not kept in the cache. */
const WITHOUT_CACHE = { staleTime: 0, gcTime: 0 };

type PublicQueryName = typeof queryKeys.creatorPublicProfile | typeof queryKeys.creatorPublicBots;

function useRemoveQueryAfterVisit(name: PublicQueryName, uid: string, isEnabled: boolean) {
  const client = useQueryClient();
  useEffect(() => {
    if (!isEnabled) return undefined;
    return () => client.removeQueries({ queryKey: [name, uid] });
  }, [client, name, uid, isEnabled]);
}

/** The public profile of a creator. */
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

/** The public roles of a creator. */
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
