import type { CommunityGenerationMode, CommunityServerSettings } from '../api';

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
