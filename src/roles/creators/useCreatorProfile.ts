import { useQuery, useQueryClient } from '@tanstack/react-query';
import { checkIsLoggedIn } from '@/core/api';
import { queryKeys } from '@/core/query';
import {
  getCreatorMe,
  isCreatorAccount,
  updateCreatorProfile,
  type CreatorProfile,
} from './creatorApi';

/** The signed-in user's creator profile, one copy for all screens. */
export function useCreatorProfile() {
  const client = useQueryClient();
  // A component that lives through a sign-in asks again each time it is drawn.
  const isSignedIn = checkIsLoggedIn();
  const { data, refetch } = useQuery({
    queryKey: [queryKeys.creatorMe],
    queryFn: getCreatorMe,
    staleTime: Infinity,
    enabled: isSignedIn,
  });
  const me = isSignedIn ? data : undefined;

  return {
    creatorProfile: me?.creatorInfo,
    isCreator: isCreatorAccount(me),
    /** Until then an empty text may be one that was not read yet. */
    isKnown: !!me,
    reload: refetch,
    /** Ends when the profile has been read again. It rejects when nothing was changed. */
    update: async (patch: Partial<CreatorProfile>): Promise<void> => {
      await updateCreatorProfile(patch);
      await client.invalidateQueries({ queryKey: [queryKeys.creatorMe] });
    },
  };
}
