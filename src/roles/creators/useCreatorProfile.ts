import { useQuery, useQueryClient } from '@tanstack/react-query';
import { checkIsLoggedIn } from '@/core/api';
import { queryKeys } from '@/core/query';
import {
  getCreatorMe,
  isCreatorAccount,
  updateCreatorProfile,
  type CreatorProfile,
} from './creatorApi';

/** Returns the signed-in user's creator profile, from a cache that all screens share. */
export function useCreatorProfile() {
  const client = useQueryClient();
  // Check for a sign-in during each render, so that the query starts when the user has signed in.
  const isSignedIn = checkIsLoggedIn();
  const { data, refetch } = useQuery({
    queryKey: [queryKeys.creatorMe],
    queryFn: getCreatorMe,
    staleTime: Infinity,
    enabled: isSignedIn,
  });
  const creatorAccount = isSignedIn ? data : undefined;

  return {
    creatorProfile: creatorAccount?.creatorInfo,
    isCreator: isCreatorAccount(creatorAccount),
    /**
     * Whether the profile is loaded. Before that, a missing text does not mean that the user has
     * left the text empty.
     */
    isKnown: !!creatorAccount,
    reload: refetch,
    /**
     * Updates the profile on the server. Resolves when the updated profile has been loaded. Rejects
     * if the update fails.
     */
    update: async (patch: Partial<CreatorProfile>): Promise<void> => {
      await updateCreatorProfile(patch);
      await client.invalidateQueries({ queryKey: [queryKeys.creatorMe] });
    },
  };
}
