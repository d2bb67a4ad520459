import { useQuery, type UseQueryResult } from '@tanstack/react-query';
import { getProfile } from '@/core/profile';
import { queryKeys } from '@/core/query';
import { getCreatorMe, isCreatorAccount } from '@/roles/creators';
import type { UserNicknameAndCreatorNickname } from '../rules';

const CREATOR_STALE_TIME_MS = 60_000;

/**
 * Whether the form should wait for the query. If the device is offline or the first attempt has
 * failed, the form opens without the result.
 */
const shouldWaitForQuery = ({ isLoading, failureCount }: UseQueryResult): boolean =>
  isLoading && failureCount === 0;

export interface NicknamesOfRoleCreator extends UserNicknameAndCreatorNickname {
  /**
   * Whether the user has a creator account. Only creators can use the editor's mode `professional`.
   */
  isCreator: boolean;
}

/**
 * Loads the names that a role can show as its creator: the user's nickname, and the name of the
 * user's creator account. Open the form for a new role only after `isLoading` is false, because the
 * form's initial mode and creator name depend on the result.
 */
export function useNicknamesOfRoleCreator({ isCreate }: { isCreate: boolean }): {
  names: NicknamesOfRoleCreator;
  isLoading: boolean;
} {
  const profile = useQuery({
    queryKey: [queryKeys.profile],
    queryFn: () => getProfile(),
    staleTime: Infinity,
  });
  const creator = useQuery({
    queryKey: [queryKeys.creatorMe],
    queryFn: getCreatorMe,
    staleTime: CREATOR_STALE_TIME_MS,
    enabled: isCreate,
  });
  return {
    names: {
      isCreator: isCreatorAccount(creator.data),
      userNickname: profile.data?.name?.trim() ?? '',
      creatorNickname: creator.data?.creatorInfo?.name?.trim() ?? '',
    },
    isLoading: shouldWaitForQuery(profile) || shouldWaitForQuery(creator),
  };
}
