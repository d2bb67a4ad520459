import { queryKeys } from '@/core/query';

/** Whose community it is. */
export interface CommunityOwner {
  profileId: string;
  roleId: string;
  botId: string;
}

export type CommunityPrefix = readonly [string, string, string, string];

export const communityPrefix = ({ profileId, roleId, botId }: CommunityOwner): CommunityPrefix => [
  queryKeys.communitySpaces,
  profileId || 'guest',
  roleId,
  botId,
];

/** The cache's names for what belongs to one community. */
export const communityKeys = {
  info: (prefix: CommunityPrefix) => [...prefix, 'info'],
  posts: (prefix: CommunityPrefix) => [...prefix, 'posts'],
  /** Every post that was read by itself, with its comments. */
  allPosts: (prefix: CommunityPrefix) => [...prefix, 'post'],
  post: (prefix: CommunityPrefix, postId: string) => [...prefix, 'post', postId],
  comments: (prefix: CommunityPrefix, postId: string) => [...prefix, 'post', postId, 'comments'],
  character: (prefix: CommunityPrefix) => [...prefix, 'character'],
  characterPosts: (prefix: CommunityPrefix) => [...prefix, 'character', 'posts'],
};
