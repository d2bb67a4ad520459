import { queryKeys } from '@/core/query';

/** Identifies the community of a role, which is a feed of posts that the AI writes. */
export interface CommunityOwnerIds {
  profileId: string;
  roleId: string;
  botId: string;
}

export type CommunityQueryKeyPrefix = readonly [string, string, string, string];

export const getCommunityQueryKeyPrefix = ({
  profileId,
  roleId,
  botId,
}: CommunityOwnerIds): CommunityQueryKeyPrefix => [
  queryKeys.communitySpaces,
  profileId || 'guest',
  roleId,
  botId,
];

export const communityQueryKeys = {
  info: (prefix: CommunityQueryKeyPrefix) => [...prefix, 'info'],
  posts: (prefix: CommunityQueryKeyPrefix) => [...prefix, 'posts'],
  /** Matches all posts that were loaded individually, with their comments. */
  allPosts: (prefix: CommunityQueryKeyPrefix) => [...prefix, 'post'],
  post: (prefix: CommunityQueryKeyPrefix, postId: string) => [...prefix, 'post', postId],
  comments: (prefix: CommunityQueryKeyPrefix, postId: string) => [
    ...prefix,
    'post',
    postId,
    'comments',
  ],
  character: (prefix: CommunityQueryKeyPrefix) => [...prefix, 'character'],
  characterPosts: (prefix: CommunityQueryKeyPrefix) => [...prefix, 'character', 'posts'],
};
