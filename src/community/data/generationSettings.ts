import type { CommunityAutoPostSettings, CommunityInfo, GeneratedPostAuthorKind } from '../api';

export const areAutomaticPostsAllowed = (settings: CommunityAutoPostSettings): boolean =>
  settings.autoRefreshBotPosts || settings.autoRefreshNpcPosts;

/** Whether no posts have ever been generated for the community. */
export const hasNoPostsYet = ({ status }: CommunityInfo): boolean => status === 'UNINITIALIZED';

export const canGeneratePostsAutomatically = ({ status, settings }: CommunityInfo): boolean =>
  status === 'IDLE' && areAutomaticPostsAllowed(settings);

export const areFirstPostsFree = ({ generationPricing }: CommunityInfo): boolean =>
  generationPricing?.postsFree?.canUseFreeNow === true;

/**
 * Returns who writes new posts when the user requests them: the role, other roles (NPCs), or both.
 * These are the authors that the user allows for automatic posts, or both if automatic posts are
 * off.
 */
export function getCommunityGenerationMode({
  autoRefreshBotPosts,
  autoRefreshNpcPosts,
}: CommunityAutoPostSettings): GeneratedPostAuthorKind {
  if (autoRefreshBotPosts === autoRefreshNpcPosts) return 'MIXED';
  return autoRefreshBotPosts ? 'CHARACTER' : 'NPC';
}
