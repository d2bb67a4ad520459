import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { queryKeys } from '@/core/query';
import { getCreatorPublicBots, getCreatorPublicProfile } from '@/roles/creators';
import { useCreatorBotPages } from './useCreatorBotPages';

/** The home of another creator is loaded at each visit, and is not kept in the cache. */
const PER_VISIT = { staleTime: 0, gcTime: 0 };

type PublicKey = typeof queryKeys.creatorPublicProfile | typeof queryKeys.creatorPublicBots;

function useForgetAfterVisit(name: PublicKey, uid: string, isRead: boolean) {
  const client = useQueryClient();
  useEffect(() => {
    if (!isRead) return undefined;
    return () => client.removeQueries({ queryKey: [name, uid] });
  }, [client, name, uid, isRead]);
}

/** The public profile of a creator. */
export function useCreatorPublicProfile(creatorUid?: string, enabled = true) {
  const uid = creatorUid?.trim() ?? '';
  const isRead = enabled && uid !== '';
  const query = useQuery({
    ...PER_VISIT,
    queryKey: [queryKeys.creatorPublicProfile, uid],
    queryFn: () => getCreatorPublicProfile(uid),
    enabled: isRead,
  });
  useForgetAfterVisit(queryKeys.creatorPublicProfile, uid, isRead);
  return query;
}

/** The public roles of a creator. */
export function useCreatorPublicBots(creatorUid?: string, enabled = true) {
  const uid = creatorUid?.trim() ?? '';
  const isRead = enabled && uid !== '';
  const pages = useCreatorBotPages({
    ...PER_VISIT,
    name: queryKeys.creatorPublicBots,
    uid,
    read: (page) => getCreatorPublicBots({ uid, ...page }),
    enabled: isRead,
  });
  useForgetAfterVisit(queryKeys.creatorPublicBots, uid, isRead);
  return pages;
}
