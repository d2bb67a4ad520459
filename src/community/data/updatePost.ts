import type { InfiniteData, QueryClient, QueryKey } from '@tanstack/react-query';
import {
  communityKeys,
  type CommunityKeyPrefix,
  type CommunityPost,
  type CommunityPostPage,
} from '../api';

type PostPages = InfiniteData<CommunityPostPage>;

/**
 * A copy of a post in one entry of the query cache. The copies may have been loaded at different
 * times.
 */
interface CachedPostCopy {
  readPost: () => CommunityPost | undefined;
  show: (changes: Partial<CommunityPost>) => void;
  /** Waits for the request that is loading this cache entry, if there is one. */
  waitForFetch: () => Promise<void>;
}

async function waitForFetch(cache: QueryClient, queryKey: QueryKey): Promise<void> {
  const query = cache.getQueryCache().find({ queryKey });
  await query?.promise?.catch(() => undefined);
}

/** Reads and changes the copy of a post that the post's own screen has loaded. */
const createPostEntryCopy = (cache: QueryClient, queryKey: QueryKey): CachedPostCopy => ({
  readPost: () => cache.getQueryData<CommunityPost>(queryKey),
  show: (changes) =>
    cache.setQueryData<CommunityPost>(queryKey, (post) => post && { ...post, ...changes }),
  waitForFetch: () => waitForFetch(cache, queryKey),
});

const createListEntryCopy = (
  cache: QueryClient,
  queryKey: QueryKey,
  postId: string,
): CachedPostCopy => ({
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
  waitForFetch: () => waitForFetch(cache, queryKey),
});

export const getCachedCopies = (cache: QueryClient, prefix: CommunityKeyPrefix, postId: string) => [
  createPostEntryCopy(cache, communityKeys.post(prefix, postId)),
  createListEntryCopy(cache, communityKeys.posts(prefix), postId),
  createListEntryCopy(cache, communityKeys.characterPosts(prefix), postId),
];

/** Changes all cached copies of a post. */
export const updatePost = (
  cache: QueryClient,
  prefix: CommunityKeyPrefix,
  postId: string,
  changes: Partial<CommunityPost>,
): void => getCachedCopies(cache, prefix, postId).forEach(({ show }) => show(changes));
