import { useInfiniteQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import type { CommunityOwnerIds } from '../api';
import { postCommentsQuery } from './communityQueries';
import { flattenPagesToUniqueItems } from './flattenPagesToUniqueItems';

export function usePostComments(owner: CommunityOwnerIds, postId: string, isEnabled: boolean) {
  const query = useInfiniteQuery({ ...postCommentsQuery(owner, postId), enabled: isEnabled });
  const items = useMemo(() => flattenPagesToUniqueItems(query.data?.pages), [query.data]);
  return {
    items,
    /** Whether the first page has been loaded. */
    hasLoaded: query.isSuccess,
    isLoading: query.isLoading || query.isFetchingNextPage,
    /**
     * Whether to show the button that loads more comments. Also true if the first page failed to
     * load, so that the user can try again.
     */
    hasMore: query.hasNextPage || query.isLoadingError,
    /**
     * Rejects if the next page of comments cannot be loaded. The comments that are already loaded
     * stay.
     */
    async loadMore(): Promise<void> {
      await query.fetchNextPage({ throwOnError: true });
    },
  };
}
