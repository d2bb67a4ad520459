import { infiniteQueryOptions, queryOptions, type InfiniteData } from '@tanstack/react-query';
import { getServerError, isRejectedByServer } from '@/core/api';
import { queryClient } from '@/core/query';
import {
  communityKeys,
  communityPrefix,
  getCharacterPosts,
  getCommunity,
  getCommunityCharacter,
  getCommunityComments,
  getCommunityPost,
  getCommunityPosts,
  type CommunityOwner,
  type CommunityPost,
  type CommunityPostPage,
} from '../api';

const TRIES = 3;

/** Retries failed requests, but not after HTTP 4xx, because the server would reject them again. */
function retry(failures: number, failure: Error): boolean {
  const { status } = getServerError(failure);
  return failures < TRIES && !(status >= 400 && status < 500);
}

/**
 * Without a network, requests fail immediately, so that the screen shows an error instead of an
 * empty community.
 */
const reading = { retry, networkMode: 'always', refetchOnReconnect: true } as const;

const GONE = [404, 410];

export const isGone = (failure: unknown): boolean => isRejectedByServer(failure, GONE);

/** Shows no toast for a deleted post, because the post's screen shows that itself. */
const IF_THERE = { hideErrorStatuses: GONE };

/** Finds a post in the cached lists. */
function findListed(
  owner: CommunityOwner,
  fits: (post: CommunityPost) => boolean,
): CommunityPost | undefined {
  const prefix = communityPrefix(owner);
  return [communityKeys.posts(prefix), communityKeys.characterPosts(prefix)]
    .flatMap((key) => queryClient.getQueryData<InfiniteData<CommunityPostPage>>(key)?.pages ?? [])
    .flatMap(({ items }) => items)
    .find(fits);
}

const paging = {
  ...reading,
  initialPageParam: undefined as string | undefined,
  getNextPageParam: ({ nextCursor }: { nextCursor?: string | null }) => nextCursor ?? undefined,
};

export const infoQuery = (owner: CommunityOwner) =>
  queryOptions({
    ...reading,
    queryKey: communityKeys.info(communityPrefix(owner)),
    queryFn: () => getCommunity(owner.botId),
  });

export const postsQuery = (owner: CommunityOwner) =>
  infiniteQueryOptions({
    ...paging,
    queryKey: communityKeys.posts(communityPrefix(owner)),
    queryFn: ({ pageParam }) => getCommunityPosts(owner.botId, owner.roleId, pageParam),
  });

export const postQuery = (owner: CommunityOwner, postId: string) =>
  queryOptions({
    ...reading,
    queryKey: communityKeys.post(communityPrefix(owner), postId),
    queryFn: () => getCommunityPost(owner.botId, owner.roleId, postId, IF_THERE),
    initialData: () => findListed(owner, ({ id }) => id === postId),
    initialDataUpdatedAt: 0,
  });

export const commentsQuery = (owner: CommunityOwner, postId: string) =>
  infiniteQueryOptions({
    ...paging,
    queryKey: communityKeys.comments(communityPrefix(owner), postId),
    queryFn: ({ pageParam }) =>
      getCommunityComments(owner.botId, owner.roleId, postId, pageParam, IF_THERE),
  });

export const characterQuery = (owner: CommunityOwner) =>
  queryOptions({
    ...reading,
    queryKey: communityKeys.character(communityPrefix(owner)),
    queryFn: () => getCommunityCharacter(owner.botId),
    initialData: () => {
      const author = findListed(owner, ({ author: { kind } }) => kind === 'role')?.author;
      return author && { nickname: author.name, avatar: author.avatar };
    },
    initialDataUpdatedAt: 0,
  });

export const characterPostsQuery = (owner: CommunityOwner) =>
  infiniteQueryOptions({
    ...paging,
    queryKey: communityKeys.characterPosts(communityPrefix(owner)),
    queryFn: ({ pageParam }) => getCharacterPosts(owner.botId, owner.roleId, pageParam),
  });
