import { useInfiniteQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import type { communityPostsQuery } from './communityQueries';
import { flattenPagesToUniqueItems } from './flattenPagesToUniqueItems';

export function usePostPages(query: ReturnType<typeof communityPostsQuery>, isEnabled: boolean) {
  const pages = useInfiniteQuery({ ...query, enabled: isEnabled });
  const posts = useMemo(() => flattenPagesToUniqueItems(pages.data?.pages), [pages.data]);
  return {
    posts,
    query: pages,
    isLoadingMore: pages.isFetchingNextPage,
    hasMorePosts: pages.hasNextPage,
    /** Loads the next page. Never rejects: after a failure, `query.error` is set. */
    loadMorePosts: async (): Promise<void> => {
      await pages.fetchNextPage();
    },
  };
}
