import type { CommunityPostDraft } from '@/model';

/** Always rejects, because the server does not accept posts by users yet. */
export const publishPost = (_post: CommunityPostDraft & { communityId: string }): Promise<void> =>
  Promise.reject(new Error('Community publishing is unavailable'));
