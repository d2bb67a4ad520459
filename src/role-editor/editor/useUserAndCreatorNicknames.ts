import { useQuery, type UseQueryResult } from '@tanstack/react-query';
import { profileQuery } from '@/core/profile';
import { creatorAccountQuery, isCreatorAccount } from '@/roles/creators';
import type { UserNicknameAndCreatorNickname } from '../rules';

/**
 * The stale time of the cached creator account in the form for a new role. If the cached data is
 * older when the form opens, the form fetches the account again. The form needs recent data,
 * because only creators can use `professional` mode.
 */
const CREATOR_STALE_TIME_MS = 60_000;

/**
 * Whether the form should wait for the query. If the device is offline or the first attempt has
 * failed, the form opens without the result.
 */
const shouldWaitForQuery = ({ isLoading, failureCount }: UseQueryResult): boolean =>
  isLoading && failureCount === 0;

export interface NicknamesOfRoleCreator extends UserNicknameAndCreatorNickname {
  /** Whether the user has a creator account. Only creators can use `professional` mode. */
  isCreator: boolean;
}

/**
 * Loads the names that a role can show as its creator: the user's nickname, and the name of the
 * user's creator account. Open the form for a new role only after `isLoading` is false, because the
 * form's initial mode and creator name depend on the result.
 */
export function useUserAndCreatorNicknames({ isCreate }: { isCreate: boolean }): {
  names: NicknamesOfRoleCreator;
  isLoading: boolean;
} {
  // The app loads both cache entries when it starts, and updates them when the user changes a name.
  const profile = useQuery({ ...profileQuery, staleTime: Infinity });
  const creator = useQuery({
    ...creatorAccountQuery,
    staleTime: isCreate ? CREATOR_STALE_TIME_MS : Infinity,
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
