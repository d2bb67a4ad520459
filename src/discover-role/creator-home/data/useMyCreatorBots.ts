import { queryKeys } from '@/core/query';
import { getMyCreatorBots } from '@/roles/creators';
import { usePaginatedRolesOfCreator } from './usePaginatedRolesOfCreator';

const MINUTE_MS = 60_000;
const MY_BOTS_QUERY_KEY = [queryKeys.creatorMyBots];

/** Returns the roles of the signed-in creator, including hidden roles. */
export const useMyCreatorBots = ({ enabled = true }: { enabled?: boolean } = {}) =>
  usePaginatedRolesOfCreator({
    queryKey: MY_BOTS_QUERY_KEY,
    fetchPage: getMyCreatorBots,
    enabled,
    staleTime: 5 * MINUTE_MS,
    gcTime: 30 * MINUTE_MS,
  });
