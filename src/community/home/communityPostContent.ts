import type { CommunityPost } from '../api';

/** What analytics knows a post by. */
export const communityPostContent = ({ id, author }: Pick<CommunityPost, 'id' | 'author'>) => ({
  id,
  type: `${author.kind.toUpperCase()}_POST`,
});
