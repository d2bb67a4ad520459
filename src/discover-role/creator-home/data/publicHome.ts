import { useQuery } from '@tanstack/react-query';
import { queryKeys } from '@/core/query';
import { getCreatorPublicBots, getCreatorPublicProfile } from '@/roles/creators';
import { usePaginatedRolesOfCreator } from './usePaginatedRolesOfCreator';

/**
 * Query options that load another creator's page again on each visit. The data is deleted when no
 * page of this creator is open any more.
 */
const RELOAD_ON_EACH_VISIT = { staleTime: 0, gcTime: 0 };

export function useCreatorPublicProfile(creatorUid = '', enabled = true) {
  const uid = creatorUid.trim();
  return useQuery({
    ...RELOAD_ON_EACH_VISIT,
    queryKey: [queryKeys.creatorPublicProfile, uid],
    queryFn: () => getCreatorPublicProfile(uid),
    enabled: enabled && uid !== '',
  });
}

export function useCreatorPublicBots(creatorUid = '', enabled = true) {
  const uid = creatorUid.trim();
  return usePaginatedRolesOfCreator({
    ...RELOAD_ON_EACH_VISIT,
    queryKey: [queryKeys.creatorPublicBots, uid],
    fetchPage: (page) => getCreatorPublicBots({ uid, ...page }),
    enabled: enabled && uid !== '',
  });
}
