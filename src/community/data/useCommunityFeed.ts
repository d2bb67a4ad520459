import { useQuery, type UseQueryResult } from '@tanstack/react-query';
import type { CommunityInfo, CommunityOwnerIds } from '../api';
import { communityInfoQuery, communityPostsQuery } from './communityQueries';
import { usePostPages } from './usePostPages';

/**
 * Whether posts can be loaded. False until the first posts exist, and while new posts are being
 * generated.
 */
const canLoadPosts = (info?: CommunityInfo) =>
  !!info && info.status !== 'UNINITIALIZED' && info.status !== 'GENERATING';

const isLoadingOrRetrying = ({
  isLoading,
  isError,
  isFetching,
}: Pick<UseQueryResult, 'isLoading' | 'isError' | 'isFetching'>): boolean =>
  isLoading || (isError && isFetching);

/** Loads the info of a community, and then the posts of its feed. */
export function useCommunityFeed(owner: CommunityOwnerIds, hasCommunity: boolean) {
  const infoQuery = useQuery({ ...communityInfoQuery(owner), enabled: hasCommunity });
  const { query: postsQuery, ...pages } = usePostPages(
    communityPostsQuery(owner),
    hasCommunity && canLoadPosts(infoQuery.data),
  );
  const isLoading = isLoadingOrRetrying(infoQuery) || isLoadingOrRetrying(postsQuery);
  return {
    infoQuery,
    ...pages,
    /** Whether the info or the posts are loading for the first time, or again after an error. */
    isLoading,
    /**
     * Whether the last attempt to load the info or posts has failed. False during the next attempt.
     */
    isError: !isLoading && (infoQuery.isError || postsQuery.isError),
    error: infoQuery.error ?? postsQuery.error,
    /**
     * Loads the info and the posts again. Loads the posts even if `canLoadPosts` is false, because
     * the old info may be outdated. Never rejects.
     */
    async reload(): Promise<void> {
      if (hasCommunity) await Promise.all([infoQuery.refetch(), postsQuery.refetch()]);
    },
  };
}
