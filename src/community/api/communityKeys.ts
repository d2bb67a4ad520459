import { queryKeys } from '@/core/query';

/**
 * The ids that identify the community of a role. A community is a feed of posts that the AI writes.
 */
export interface CommunityOwner {
  profileId: string;
  roleId: string;
  botId: string;
}

export type CommunityKeyPrefix = readonly [string, string, string, string];

export const getCommunityKeyPrefix = ({
  profileId,
  roleId,
  botId,
}: CommunityOwner): CommunityKeyPrefix => [
  queryKeys.communitySpaces,
  profileId || 'guest',
  roleId,
  botId,
];

/** The keys of the query cache for one community. */
export const communityKeys = {
  info: (prefix: CommunityKeyPrefix) => [...prefix, 'info'],
  posts: (prefix: CommunityKeyPrefix) => [...prefix, 'posts'],
  /** Matches all posts that were loaded individually, with their comments. */
  allPosts: (prefix: CommunityKeyPrefix) => [...prefix, 'post'],
  post: (prefix: CommunityKeyPrefix, postId: string) => [...prefix, 'post', postId],
  comments: (prefix: CommunityKeyPrefix, postId: string) => [...prefix, 'post', postId, 'comments'],
  character: (prefix: CommunityKeyPrefix) => [...prefix, 'character'],
  characterPosts: (prefix: CommunityKeyPrefix) => [...prefix, 'character', 'posts'],
};
