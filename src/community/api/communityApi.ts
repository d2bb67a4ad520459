import { apiClient, apiPath, isRefused, type ApiRequestOptions } from '@/core/api';
import { mapCommentPage, mapPage, mapPost } from './mapRecords';
import type {
  CommunityCharacter,
  CommunityGenerationMode,
  CommunityInfo,
  CommunityServerSettings,
  ServerCommunityCommentPage,
  ServerCommunityPost,
  ServerCommunityPostPage,
} from './records';

const COMMENTS_IN_PAGE = 50;

const REPEATABLE: ApiRequestOptions = { isRepeatable: true };

/**
 * Who asks for a generation says itself that the balance does not suffice. That one runs already
 * is no failure for the user.
 */
const QUIET: ApiRequestOptions = { hideError: true, hideErrorStatuses: [402, 409] };

export const getCommunity = (botId: string, options?: ApiRequestOptions) =>
  apiClient.get<CommunityInfo>(apiPath`/v1/ai-community/${botId}`, undefined, options);

export const updateCommunitySettings = (
  botId: string,
  settings: Partial<CommunityServerSettings>,
) =>
  apiClient.patch<CommunityInfo>(
    apiPath`/v1/ai-community/${botId}/settings`,
    { settings },
    REPEATABLE,
  );

/** Only starts it: the community's status tells when it has ended. */
export const generateCommunity = (botId: string, mode: CommunityGenerationMode = 'MIXED') =>
  apiClient.post(apiPath`/v1/ai-community/${botId}/posts/generate`, { mode }, QUIET);

export const generateCommunityComments = (botId: string, postId: string) =>
  apiClient.post(apiPath`/v1/ai-community/${botId}/posts/${postId}/comments/generate`, {}, QUIET);

const GONE = [404, 410];

/** A first page is asked for without any cursor. */
const from = (cursor?: string) => (cursor ? { cursor } : {});

export const getCommunityPosts = async (botId: string, communityId: string, cursor?: string) =>
  mapPage(
    await apiClient.get<ServerCommunityPostPage>(
      apiPath`/v1/ai-community/${botId}/posts`,
      from(cursor),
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
  mapCommentPage(
    await apiClient.get<ServerCommunityCommentPage>(
      apiPath`/v1/ai-community/${botId}/posts/${postId}/comments`,
      { ...from(cursor), limit: COMMENTS_IN_PAGE },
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
      from(cursor),
      options,
    ),
    communityId,
  );

/** `liked` is how the post stood before the tap. */
export function setCommunityLike(botId: string, postId: string, liked: boolean) {
  const path = apiPath`/v1/ai-community/${botId}/posts/${postId}/like`;
  type Result = { likedByMe: boolean; likeCount: number };
  return liked
    ? apiClient.delete<Result>(path, REPEATABLE)
    : apiClient.put<Result>(path, {}, REPEATABLE);
}

/** `favorited` is how the post stood before the tap. */
export function setCommunityFavorite(botId: string, postId: string, favorited: boolean) {
  const path = apiPath`/v1/ai-community/${botId}/posts/${postId}/favorite`;
  type Result = { favoritedByMe: boolean };
  return favorited
    ? apiClient.delete<Result>(path, REPEATABLE)
    : apiClient.put<Result>(path, {}, REPEATABLE);
}

/** Hides a post, or finds that another device has hidden it. */
export async function hideCommunityPost(botId: string, postId: string): Promise<void> {
  const path = apiPath`/v1/ai-community/${botId}/posts/${postId}/hidden`;
  try {
    await apiClient.put(path, {}, { hideErrorStatuses: GONE });
  } catch (failure) {
    if (!isRefused(failure, GONE)) throw failure;
  }
}

export const hideCommunityComment = (botId: string, postId: string, commentId: string) =>
  apiClient.put<{ commentCount: number }>(
    apiPath`/v1/ai-community/${botId}/posts/${postId}/comments/${commentId}/hidden`,
    {},
  );
