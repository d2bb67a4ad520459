import type { InfiniteData, QueryClient } from '@tanstack/react-query';
import {
  communityKeys,
  type CommunityPost,
  type CommunityPostPage,
  type CommunityPrefix,
} from '../api';

type Pages = InfiniteData<CommunityPostPage>;

const listKeys = (prefix: CommunityPrefix) => [
  communityKeys.posts(prefix),
  communityKeys.characterPosts(prefix),
];

/** A post as it shows now. */
export const readPost = (
  cache: QueryClient,
  prefix: CommunityPrefix,
  postId: string,
): CommunityPost | undefined =>
  cache.getQueryData<CommunityPost>(communityKeys.post(prefix, postId)) ??
  listKeys(prefix)
    .flatMap((key) => cache.getQueryData<Pages>(key)?.pages ?? [])
    .flatMap(({ items }) => items)
    .find(({ id }) => id === postId);

/** Changes a post wherever it has been loaded. */
export function updatePost(
  cache: QueryClient,
  prefix: CommunityPrefix,
  postId: string,
  changes: Partial<CommunityPost>,
): void {
  const change = (post: CommunityPost) => (post.id === postId ? { ...post, ...changes } : post);
  for (const key of listKeys(prefix)) {
    cache.setQueryData<Pages>(
      key,
      (list) =>
        list && {
          ...list,
          pages: list.pages.map((page) => ({ ...page, items: page.items.map(change) })),
        },
    );
  }
  cache.setQueryData<CommunityPost>(
    communityKeys.post(prefix, postId),
    (post) => post && change(post),
  );
}
