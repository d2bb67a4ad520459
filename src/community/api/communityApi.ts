import { apiClient, apiPath, isRejectedByServer, type ApiRequestOptions } from '@/core/api';
import { mapPage, mapPost, toCommentPage } from './mapRecords';
import type {
  CommunityAutoPostSettings,
  CommunityCharacter,
  CommunityInfo,
  GeneratedPostAuthorKind,
  ServerCommunityCommentPage,
  ServerCommunityPost,
  ServerCommunityPostPage,
} from './records';

// A community is identified by the id of its role: `botId` on the server, and `communityId` on
// this device. The server does not know `communityId`, so the functions below add it to the posts
// that they return.

const COMMENTS_PER_PAGE = 50;

const REPEATABLE_REQUEST_OPTIONS: ApiRequestOptions = { isRepeatable: true };

/** Hides the toasts for errors that callers explain themselves, such as a balance that is too low. */
const GENERATION_REQUEST_OPTIONS: ApiRequestOptions = { hideErrorStatuses: [400, 402, 409, 429] };

export const getCommunity = (botId: string, options?: ApiRequestOptions) =>
  apiClient.get<CommunityInfo>(apiPath`/v1/ai-community/${botId}`, undefined, options);

export const updateCommunitySettings = (
  botId: string,
  settings: Partial<CommunityAutoPostSettings>,
) =>
  apiClient.patch<CommunityInfo>(
    apiPath`/v1/ai-community/${botId}/settings`,
    { settings },
    REPEATABLE_REQUEST_OPTIONS,
  );

/**
 * Asks the server to generate new posts. When the generation has ended, the `status` of the
 * community changes.
 */
export const generateCommunity = (botId: string, mode: GeneratedPostAuthorKind = 'MIXED') =>
  apiClient.post(
    apiPath`/v1/ai-community/${botId}/posts/generate`,
    { mode },
    GENERATION_REQUEST_OPTIONS,
  );

export const generateCommunityComments = (botId: string, postId: string) =>
  apiClient.post(
    apiPath`/v1/ai-community/${botId}/posts/${postId}/comments/generate`,
    {},
    GENERATION_REQUEST_OPTIONS,
  );

/** Returns the query parameters of a page. The first page has no cursor. */
const toPageQuery = (cursor?: string) => (cursor ? { cursor } : {});

export const getCommunityPosts = async (botId: string, communityId: string, cursor?: string) =>
  mapPage(
    await apiClient.get<ServerCommunityPostPage>(
      apiPath`/v1/ai-community/${botId}/posts`,
      toPageQuery(cursor),
    ),
    communityId,
  );

export const getCommunityPost = async (
  botId: string,
  communityId: string,
  postId: string,
  options?: ApiRequestOptions,
) =>
  mapPost(
    await apiClient.get<ServerCommunityPost>(
      apiPath`/v1/ai-community/${botId}/posts/${postId}`,
      undefined,
      options,
    ),
    communityId,
  );

export const getCommunityComments = async (
  botId: string,
  communityId: string,
  postId: string,
  cursor?: string,
  options?: ApiRequestOptions,
) =>
  toCommentPage(
    await apiClient.get<ServerCommunityCommentPage>(
      apiPath`/v1/ai-community/${botId}/posts/${postId}/comments`,
      { ...toPageQuery(cursor), limit: COMMENTS_PER_PAGE },
      options,
    ),
    communityId,
  );

export const getCommunityCharacter = (botId: string) =>
  apiClient.get<CommunityCharacter>(apiPath`/v1/ai-community/${botId}/character`);

export const getCharacterPosts = async (
  botId: string,
  communityId: string,
  cursor?: string,
  options?: ApiRequestOptions,
) =>
  mapPage(
    await apiClient.get<ServerCommunityPostPage>(
      apiPath`/v1/ai-community/${botId}/character/posts`,
      toPageQuery(cursor),
      options,
    ),
    communityId,
  );

/**
 * Toggles the user's like. `wasLiked` is the state before, not the wanted state: if it is true, the
 * like is removed.
 */
export function setCommunityLike(botId: string, postId: string, wasLiked: boolean) {
  const path = apiPath`/v1/ai-community/${botId}/posts/${postId}/like`;
  type Result = { likedByMe: boolean; likeCount: number };
  return wasLiked
    ? apiClient.delete<Result>(path, REPEATABLE_REQUEST_OPTIONS)
    : apiClient.put<Result>(path, {}, REPEATABLE_REQUEST_OPTIONS);
}

/**
 * Toggles whether a post is in the favourites. `wasFavorited` is the state before, not the wanted
 * state: if it is true, the post is removed from the favourites.
 */
export function setCommunityFavorite(botId: string, postId: string, wasFavorited: boolean) {
  const path = apiPath`/v1/ai-community/${botId}/posts/${postId}/favorite`;
  type Result = { favoritedByMe: boolean };
  return wasFavorited
    ? apiClient.delete<Result>(path, REPEATABLE_REQUEST_OPTIONS)
    : apiClient.put<Result>(path, {}, REPEATABLE_REQUEST_OPTIONS);
}

export const DELETED_POST_HTTP_STATUSES = [404, 410];

/**
 * Hides a post. Also succeeds if another device has already hidden or deleted the post. Rejects if
 * the request fails.
 */
export async function hideCommunityPost(botId: string, postId: string): Promise<void> {
  const path = apiPath`/v1/ai-community/${botId}/posts/${postId}/hidden`;
  try {
    await apiClient.put(path, {}, { hideErrorStatuses: DELETED_POST_HTTP_STATUSES });
  } catch (error) {
    if (!isRejectedByServer(error, DELETED_POST_HTTP_STATUSES)) throw error;
  }
}

export const hideCommunityComment = (botId: string, postId: string, commentId: string) =>
  apiClient.put<{ commentCount: number }>(
    apiPath`/v1/ai-community/${botId}/posts/${postId}/comments/${commentId}/hidden`,
    {},
  );
