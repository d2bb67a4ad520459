import type { CommunityPost } from '../api';

/** Returns the properties that identify a post in analytics. */
export const communityPostContent = ({ id, author }: Pick<CommunityPost, 'id' | 'author'>) => ({
  id,
  type: `${author.kind.toUpperCase()}_POST`,
});
