import {
  infiniteQueryOptions,
  queryOptions,
  type InfiniteData,
  type UseQueryResult,
} from '@tanstack/react-query';
import { getServerError, isRejectedByServer } from '@/core/api';
import { queryClient } from '@/core/query';
import {
  communityQueryKeys,
  DELETED_POST_HTTP_STATUSES,
  getCharacterPosts,
  getCommunity,
  getCommunityCharacter,
  getCommunityComments,
  getCommunityPost,
  getCommunityPosts,
  getCommunityQueryKeyPrefix,
  type CommunityInfo,
  type CommunityOwnerIds,
  type CommunityPost,
  type CommunityPostPage,
} from '../api';

const MAX_RETRIES = 3;

/** Whether to retry a failed request. After HTTP 4xx, the server would reject it again. */
function shouldRetry(failures: number, error: Error): boolean {
  const { status } = getServerError(error);
  return failures < MAX_RETRIES && !(status >= 400 && status < 500);
}

/**
 * `networkMode: 'always'` makes requests fail immediately while the device is offline, so the
 * screen shows an error. Otherwise, requests would wait for the network, and the community would
 * look empty.
 */
const baseQueryOptions = {
  retry: shouldRetry,
  networkMode: 'always',
  refetchOnReconnect: true,
} as const;

export const isPostDeletedError = (error: unknown): boolean =>
  isRejectedByServer(error, DELETED_POST_HTTP_STATUSES);

/**
 * Hides the error toast for a deleted post, because the post's screen has its own message for that
 * case.
 */
const NO_TOAST_FOR_DELETED_POST = { hideErrorStatuses: DELETED_POST_HTTP_STATUSES };

function findCachedPost(
  owner: CommunityOwnerIds,
  isMatch: (post: CommunityPost) => boolean,
): CommunityPost | undefined {
  const prefix = getCommunityQueryKeyPrefix(owner);
  return [communityQueryKeys.posts(prefix), communityQueryKeys.characterPosts(prefix)]
    .flatMap((key) => queryClient.getQueryData<InfiniteData<CommunityPostPage>>(key)?.pages ?? [])
    .flatMap(({ items }) => items)
    .find(isMatch);
}

const pagedQueryOptions = {
  ...baseQueryOptions,
  initialPageParam: undefined as string | undefined,
  getNextPageParam: ({ nextCursor }: { nextCursor?: string | null }) => nextCursor ?? undefined,
};

export const communityInfoQuery = (owner: CommunityOwnerIds) =>
  queryOptions({
    ...baseQueryOptions,
    queryKey: communityQueryKeys.info(getCommunityQueryKeyPrefix(owner)),
    queryFn: () => getCommunity(owner.botId),
  });

/**
 * Returns the loaded info of a community. Returns undefined if the info may be outdated: while it is
 * being loaded again, and if that has failed.
 */
export const getCurrentInfo = ({ data, isFetching, isError }: UseQueryResult<CommunityInfo>) =>
  isFetching || isError ? undefined : data;

export const communityPostsQuery = (owner: CommunityOwnerIds) =>
  infiniteQueryOptions({
    ...pagedQueryOptions,
    queryKey: communityQueryKeys.posts(getCommunityQueryKeyPrefix(owner)),
    queryFn: ({ pageParam }) => getCommunityPosts(owner.botId, owner.roleId, pageParam),
  });

/**
 * The query for a single post. Until the response arrives, the screen shows the post from a cached
 * list, if a list contains it.
 */
export const communityPostQuery = (owner: CommunityOwnerIds, postId: string) =>
  queryOptions({
    ...baseQueryOptions,
    queryKey: communityQueryKeys.post(getCommunityQueryKeyPrefix(owner), postId),
    queryFn: () => getCommunityPost(owner.botId, owner.roleId, postId, NO_TOAST_FOR_DELETED_POST),
    initialData: () => findCachedPost(owner, ({ id }) => id === postId),
    initialDataUpdatedAt: 0,
  });

export const postCommentsQuery = (owner: CommunityOwnerIds, postId: string) =>
  infiniteQueryOptions({
    ...pagedQueryOptions,
    queryKey: communityQueryKeys.comments(getCommunityQueryKeyPrefix(owner), postId),
    queryFn: ({ pageParam }) =>
      getCommunityComments(owner.botId, owner.roleId, postId, pageParam, NO_TOAST_FOR_DELETED_POST),
  });

/**
 * The query for the name and avatar of the community's role. While the request is in flight,
 * returns the name and avatar from a cached post by the role.
 */
export const roleProfileQuery = (owner: CommunityOwnerIds) =>
  queryOptions({
    ...baseQueryOptions,
    queryKey: communityQueryKeys.character(getCommunityQueryKeyPrefix(owner)),
    queryFn: () => getCommunityCharacter(owner.botId),
    initialData: () => {
      const author = findCachedPost(owner, ({ author: { kind } }) => kind === 'role')?.author;
      return author && { nickname: author.name, avatar: author.avatar };
    },
    initialDataUpdatedAt: 0,
  });

export const rolePostsQuery = (owner: CommunityOwnerIds) =>
  infiniteQueryOptions({
    ...pagedQueryOptions,
    queryKey: communityQueryKeys.characterPosts(getCommunityQueryKeyPrefix(owner)),
    queryFn: ({ pageParam }) => getCharacterPosts(owner.botId, owner.roleId, pageParam),
  });
