import { queryKeys } from '@/core/query';

/** Identifies the community of a role. */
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

/** The keys of the query cache for one community. */
export const communityKeys = {
  info: (prefix: CommunityPrefix) => [...prefix, 'info'],
  posts: (prefix: CommunityPrefix) => [...prefix, 'posts'],
  /** Matches all posts that were loaded individually, with their comments. */
  allPosts: (prefix: CommunityPrefix) => [...prefix, 'post'],
  post: (prefix: CommunityPrefix, postId: string) => [...prefix, 'post', postId],
  comments: (prefix: CommunityPrefix, postId: string) => [...prefix, 'post', postId, 'comments'],
  character: (prefix: CommunityPrefix) => [...prefix, 'character'],
  characterPosts: (prefix: CommunityPrefix) => [...prefix, 'character', 'posts'],
};
