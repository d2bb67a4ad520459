/*
 * Loads a paginated list of posts and lays the user's pending reactions over it. The pages are
 * flattened into one list without duplicates, and `applyReactions` then runs on each post.
 */
import { useInfiniteQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useAtomValue } from '@/core/state';
import type { communityPostsQuery } from './communityQueries';
import { flattenPagesToUniqueItems } from './flattenPagesToUniqueItems';
import { applyReactions, pendingReactionsAtom } from './postReactions';

export function usePostPages(query: ReturnType<typeof communityPostsQuery>, isEnabled: boolean) {
  const pages = useInfiniteQuery({ ...query, enabled: isEnabled });
  const reactions = useAtomValue(pendingReactionsAtom);
  // Recomputes when a page arrives or a pending reaction changes; the cached pages themselves are
  // not edited here.
  const posts = useMemo(
    () =>
      flattenPagesToUniqueItems(pages.data?.pages).map((post) => applyReactions(post, reactions)),
    [pages.data, reactions],
  );
  return {
    posts,
    query: pages,
    isLoadingMore: pages.isFetchingNextPage,
    hasMorePosts: pages.hasNextPage,
    /** Loads the next page. Never rejects: after a failure, `query.error` is set. */
    loadMorePosts: async (): Promise<void> => {
      // Without `throwOnError`, React Query resolves this promise even if the fetch fails.
      await pages.fetchNextPage();
    },
  };
}
