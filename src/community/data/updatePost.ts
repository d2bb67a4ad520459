import type { InfiniteData, QueryClient } from '@tanstack/react-query';
import {
  communityQueryKeys,
  type CommunityPost,
  type CommunityPostPage,
  type CommunityQueryKeyPrefix,
} from '../api';
import { waitForRunningFetch } from './waitForRunningFetch';

type PostPages = InfiniteData<CommunityPostPage>;

/** The keys of the two lists that can contain a post: the feed, and the page of the role. */
const getListKeys = (prefix: CommunityQueryKeyPrefix) => [
  communityQueryKeys.posts(prefix),
  communityQueryKeys.characterPosts(prefix),
];

const updatePostInPages = (
  list: PostPages,
  postId: string,
  changes: Partial<CommunityPost>,
): PostPages => ({
  ...list,
  pages: list.pages.map((page) => ({
    ...page,
    items: page.items.map((post) => (post.id === postId ? { ...post, ...changes } : post)),
  })),
});

/** Changes all copies of a post in the cache. Sends nothing to the server. */
export function updatePost(
  cache: QueryClient,
  prefix: CommunityQueryKeyPrefix,
  postId: string,
  changes: Partial<CommunityPost>,
): void {
  cache.setQueryData<CommunityPost>(
    communityQueryKeys.post(prefix, postId),
    (post) => post && { ...post, ...changes },
  );
  for (const queryKey of getListKeys(prefix)) {
    cache.setQueryData<PostPages>(
      queryKey,
      (list) => list && updatePostInPages(list, postId, changes),
    );
  }
}

/**
 * Like `updatePost`, but first waits for running requests that load the post. Their responses may
 * contain the old values and would overwrite the changes.
 */
export async function updatePostAfterRunningFetches(
  cache: QueryClient,
  prefix: CommunityQueryKeyPrefix,
  postId: string,
  changes: Partial<CommunityPost>,
): Promise<void> {
  const queryKeys = [communityQueryKeys.post(prefix, postId), ...getListKeys(prefix)];
  await Promise.all(queryKeys.map((queryKey) => waitForRunningFetch(cache, queryKey)));
  updatePost(cache, prefix, postId, changes);
}
