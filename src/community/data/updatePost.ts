import type { InfiniteData, QueryClient, QueryKey } from '@tanstack/react-query';
import {
  communityQueryKeys,
  type CommunityPost,
  type CommunityPostPage,
  type CommunityQueryKeyPrefix,
} from '../api';

type PostPages = InfiniteData<CommunityPostPage>;

/**
 * Reads and changes one copy of a post in the query cache. The cache can contain several copies of
 * the same post, for example in two lists, and they can differ, because they were loaded at
 * different times.
 */
export interface CachedPost {
  queryKey: QueryKey;
  /** Returns undefined if the cache entry does not contain the post. */
  readPost: () => CommunityPost | undefined;
  show: (changes: Partial<CommunityPost>) => void;
}

/** Returns functions that read and change a post in the cache of the post's own screen. */
const getCachedPostOfPostScreen = (cache: QueryClient, queryKey: QueryKey): CachedPost => ({
  queryKey,
  readPost: () => cache.getQueryData<CommunityPost>(queryKey),
  show: (changes) =>
    cache.setQueryData<CommunityPost>(queryKey, (post) => post && { ...post, ...changes }),
});

const getCachedPostInList = (
  cache: QueryClient,
  queryKey: QueryKey,
  postId: string,
): CachedPost => ({
  queryKey,
  readPost: () =>
    cache
      .getQueryData<PostPages>(queryKey)
      ?.pages.flatMap(({ items }) => items)
      .findLast(({ id }) => id === postId),
  show: (changes) =>
    cache.setQueryData<PostPages>(
      queryKey,
      (list) =>
        list && {
          ...list,
          pages: list.pages.map((page) => ({
            ...page,
            items: page.items.map((post) => (post.id === postId ? { ...post, ...changes } : post)),
          })),
        },
    ),
});

/**
 * Returns accessors for the three cache entries that can contain a copy of the post: the post's own
 * screen, and two lists of posts.
 */
export const getCachedPosts = (
  cache: QueryClient,
  prefix: CommunityQueryKeyPrefix,
  postId: string,
): CachedPost[] => [
  getCachedPostOfPostScreen(cache, communityQueryKeys.post(prefix, postId)),
  getCachedPostInList(cache, communityQueryKeys.posts(prefix), postId),
  getCachedPostInList(cache, communityQueryKeys.characterPosts(prefix), postId),
];

/** Changes a post in the cache, which can contain several copies. Sends nothing to the server. */
export const updatePost = (
  cache: QueryClient,
  prefix: CommunityQueryKeyPrefix,
  postId: string,
  changes: Partial<CommunityPost>,
): void => getCachedPosts(cache, prefix, postId).forEach(({ show }) => show(changes));
