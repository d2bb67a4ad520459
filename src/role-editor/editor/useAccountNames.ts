import { useQuery, type UseQueryResult } from '@tanstack/react-query';
import { getProfile } from '@/core/profile';
import { queryKeys } from '@/core/query';
import { getCreatorMe, isCreatorAccount } from '@/roles/creators';

const CREATOR_STALE_MS = 60_000;

/** Offline nothing is asked, and after a first failure nobody waits for the next tries. */
const isAwaited = ({ isLoading, failureCount }: UseQueryResult): boolean =>
  isLoading && failureCount === 0;

/** By which names the user creates roles, and whether as a creator. */
export function useAccountNames(isCreate: boolean) {
  const profile = useQuery({
    queryKey: [queryKeys.profile],
    queryFn: () => getProfile(),
    staleTime: Infinity,
  });
  const creator = useQuery({
    queryKey: [queryKeys.creatorMe],
    queryFn: getCreatorMe,
    staleTime: CREATOR_STALE_MS,
    enabled: isCreate,
  });
  return {
    isLoading: isAwaited(profile) || isAwaited(creator),
    isCreator: isCreatorAccount(creator.data),
    userNickname: profile.data?.name?.trim() ?? '',
    creatorNickname: creator.data?.creatorInfo?.name?.trim() ?? '',
  };
}
