import { useQuery, type UseQueryResult } from '@tanstack/react-query';
import { profileQuery } from '@/core/profile';
import { creatorAccountQuery, isCreatorAccount } from '@/roles/creators';
import type { AuthorNicknames } from '../rules';

/** The user as the author of a role, with the names that the role can show for its author. */
export interface RoleAuthor extends AuthorNicknames {
  /** Only users with a creator account can use the mode `professional`. */
  hasCreatorAccount: boolean;
}

/**
 * Whether the form for a new role should wait for a query. If the device is offline or the first
 * attempt has failed, the form opens without the result.
 */
const shouldWaitForQuery = ({ isLoading, failureCount }: UseQueryResult): boolean =>
  isLoading && failureCount === 0;

interface RoleAuthorOptions {
  /**
   * The age at which the cached creator account is fetched again. Until the response arrives, the
   * hook returns the cached account.
   */
  creatorStaleTimeMs: number;
}

/** Loads the user's nickname and creator account, which other screens have usually cached. */
export function useRoleAuthor({ creatorStaleTimeMs }: RoleAuthorOptions): {
  author: RoleAuthor;
  /**
   * Whether to delay the form for a new role until `author` is loaded. The form's default values
   * depend on `author`.
   */
  shouldWait: boolean;
} {
  // The app updates the cached profile when the user edits it, so do not fetch it again.
  const profile = useQuery({ ...profileQuery, staleTime: Infinity });
  const creator = useQuery({ ...creatorAccountQuery, staleTime: creatorStaleTimeMs });
  return {
    author: {
      hasCreatorAccount: isCreatorAccount(creator.data),
      userNickname: profile.data?.name?.trim() ?? '',
      creatorNickname: creator.data?.creatorInfo?.name?.trim() ?? '',
    },
    shouldWait: shouldWaitForQuery(profile) || shouldWaitForQuery(creator),
  };
}
