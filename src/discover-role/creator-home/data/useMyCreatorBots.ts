import { queryKeys } from '@/core/query';
import { getMyCreatorBots } from '@/roles/creators';
import { usePaginatedRolesOfCreator } from './usePaginatedRolesOfCreator';

const MINUTE_MS = 60_000;

/** Returns the roles of the signed-in creator, including hidden roles. */
export const useMyCreatorBots = ({ enabled = true }: { enabled?: boolean } = {}) =>
  usePaginatedRolesOfCreator({
    queryKey: [queryKeys.creatorMyBots],
    fetchPage: getMyCreatorBots,
    enabled,
    staleTime: 5 * MINUTE_MS,
    gcTime: 30 * MINUTE_MS,
  });
