import type { CommunityAutoPostSettings, CommunityInfo, GeneratedPostAuthorMode } from '../api';

/** Whether the user allows the role or the NPCs to write new posts automatically. */
export const areAutomaticPostsAllowed = (settings: CommunityAutoPostSettings): boolean =>
  settings.autoRefreshBotPosts || settings.autoRefreshNpcPosts;

/** Whether new posts may be generated although the user has not asked for them. */
export const canRefreshAutomatically = ({ status, settings }: CommunityInfo): boolean =>
  status === 'IDLE' && areAutomaticPostsAllowed(settings);

export const areFirstPostsFree = ({ generationPricing }: CommunityInfo): boolean =>
  generationPricing?.postsFree?.canUseFreeNow === true;

/**
 * Returns who writes the posts that the user requests: the role, other roles (NPCs), or both.
 * Follows the user's settings for automatic posts. If these allow no automatic posts, both write.
 */
export function getCommunityGenerationMode({
  autoRefreshBotPosts,
  autoRefreshNpcPosts,
}: CommunityAutoPostSettings): GeneratedPostAuthorMode {
  if (autoRefreshBotPosts === autoRefreshNpcPosts) return 'MIXED';
  return autoRefreshBotPosts ? 'CHARACTER' : 'NPC';
}
