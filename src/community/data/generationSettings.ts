import type { CommunityGenerationMode, CommunityInfo, CommunityServerSettings } from '../api';

/** Whether the user allows the role or the NPCs to write new posts automatically. */
export const areAutomaticPostsAllowed = (settings: CommunityServerSettings): boolean =>
  settings.autoRefreshBotPosts || settings.autoRefreshNpcPosts;

/** Whether new posts may be generated although the user has not asked for them. */
export const canRefreshAutomatically = ({ status, settings }: CommunityInfo): boolean =>
  status === 'IDLE' && areAutomaticPostsAllowed(settings);

/**
 * Returns who writes the posts when the user asks for new posts. The two switches only turn off
 * automatic posts, so if both are off, the role and the NPCs write.
 */
export function getCommunityGenerationMode({
  autoRefreshBotPosts,
  autoRefreshNpcPosts,
}: CommunityServerSettings): CommunityGenerationMode {
  if (autoRefreshBotPosts === autoRefreshNpcPosts) return 'MIXED';
  return autoRefreshBotPosts ? 'CHARACTER' : 'NPC';
}
