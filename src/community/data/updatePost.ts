import type { InfiniteData, QueryClient, QueryKey } from '@tanstack/react-query';
import {
  communityKeys,
  type CommunityPost,
  type CommunityPostPage,
  type CommunityPrefix,
} from '../api';

type Pages = InfiniteData<CommunityPostPage>;

/** One of the places where a post may have been loaded, each with an age of its own. */
interface PostCopy {
  read: () => CommunityPost | undefined;
  show: (changes: Partial<CommunityPost>) => void;
  /** Waits for what is being read of this place. */
  whenRead: () => Promise<unknown>;
}

const whenRead = async (cache: QueryClient, queryKey: QueryKey): Promise<unknown> =>
  cache
    .getQueryCache()
    .find({ queryKey })
    ?.promise?.catch(() => undefined);

const copyByItself = (cache: QueryClient, queryKey: QueryKey): PostCopy => ({
  read: () => cache.getQueryData<CommunityPost>(queryKey),
  show: (changes) =>
    cache.setQueryData<CommunityPost>(queryKey, (post) => post && { ...post, ...changes }),
  whenRead: () => whenRead(cache, queryKey),
});

const copyInList = (cache: QueryClient, queryKey: QueryKey, postId: string): PostCopy => ({
  read: () =>
    cache
      .getQueryData<Pages>(queryKey)
      ?.pages.flatMap(({ items }) => items)
      .findLast(({ id }) => id === postId),
  show: (changes) =>
    cache.setQueryData<Pages>(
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
  whenRead: () => whenRead(cache, queryKey),
});

export const getCopies = (cache: QueryClient, prefix: CommunityPrefix, postId: string) => [
  copyByItself(cache, communityKeys.post(prefix, postId)),
  copyInList(cache, communityKeys.posts(prefix), postId),
  copyInList(cache, communityKeys.characterPosts(prefix), postId),
];

/** Changes a post wherever it has been loaded. */
export const updatePost = (
  cache: QueryClient,
  prefix: CommunityPrefix,
  postId: string,
  changes: Partial<CommunityPost>,
): void => getCopies(cache, prefix, postId).forEach(({ show }) => show(changes));
