import { queryOptions, useQuery, useQueryClient } from '@tanstack/react-query';
import { checkIsLoggedIn } from '@/core/api';
import { queryKeys } from '@/core/query';
import {
  getCreatorMe,
  isCreatorAccount,
  updateCreatorProfile,
  type CreatorProfile,
} from './creatorApi';

/**
 * The signed-in user's creator account. The key needs no user id, because each sign-out clears the
 * query cache.
 */
export const creatorAccountQuery = queryOptions({
  queryKey: [queryKeys.creatorMe],
  queryFn: getCreatorMe,
  staleTime: Infinity,
});

/** Returns the signed-in user's creator profile, from a cache that all screens share. */
export function useCreatorProfile() {
  const client = useQueryClient();
  // `checkIsLoggedIn` does not re-render the component. This is no problem, because a sign-in and a
  // sign-out mount all screens again.
  const isSignedIn = checkIsLoggedIn();
  const { data, refetch } = useQuery({ ...creatorAccountQuery, enabled: isSignedIn });
  const account = isSignedIn ? data : undefined;

  return {
    creatorProfile: account?.creatorInfo,
    isCreator: isCreatorAccount(account),
    /**
     * Whether the profile is loaded. If not, `creatorProfile` is undefined, although the user may
     * have a name and a bio on the server.
     */
    isKnown: !!account,
    reload: refetch,
    /** Updates the profile on the server, and then fetches it. Rejects if the update fails. */
    update: async (changes: Partial<CreatorProfile>): Promise<void> => {
      await updateCreatorProfile(changes);
      const { queryKey } = creatorAccountQuery;
      // Store the changes, because the following request may fail.
      client.setQueryData(
        queryKey,
        (known) => known && { ...known, creatorInfo: { ...known.creatorInfo, ...changes } },
      );
      await client.invalidateQueries({ queryKey });
    },
  };
}
