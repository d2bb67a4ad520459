import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { queryKeys } from '@/core/query';
import { getCreatorPublicBots, getCreatorPublicProfile } from '@/roles/creators';
import { usePaginatedRolesOfCreator } from './usePaginatedRolesOfCreator';

type PublicCreatorHomeQueryName =
  typeof queryKeys.creatorPublicProfile | typeof queryKeys.creatorPublicBots;

/**
 * Returns query options that load another creator's page again on each visit. Also removes the
 * cached data when the page closes, because `gcTime: 0` only does so after a delay.
 */
function useRefetchOnVisitQueryOptions(
  name: PublicCreatorHomeQueryName,
  uid: string,
  isOpen: boolean,
) {
  const client = useQueryClient();
  const enabled = isOpen && uid !== '';
  useEffect(() => {
    if (!enabled) return undefined;
    return () => client.removeQueries({ queryKey: [name, uid] });
  }, [client, name, uid, enabled]);
  return { queryKey: [name, uid], enabled, staleTime: 0, gcTime: 0 };
}

export function useCreatorPublicProfile(creatorUid = '', enabled = true) {
  const uid = creatorUid.trim();
  const options = useRefetchOnVisitQueryOptions(queryKeys.creatorPublicProfile, uid, enabled);
  return useQuery({ ...options, queryFn: () => getCreatorPublicProfile(uid) });
}

export function useCreatorPublicBots(creatorUid = '', enabled = true) {
  const uid = creatorUid.trim();
  const options = useRefetchOnVisitQueryOptions(queryKeys.creatorPublicBots, uid, enabled);
  return usePaginatedRolesOfCreator({
    ...options,
    fetchPage: (page) => getCreatorPublicBots({ uid, ...page }),
  });
}
