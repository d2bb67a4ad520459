import type { CommunityGenerationMode, CommunityServerSettings } from '../api';

/**
 * Returns who writes the posts that the user requests. If both switches are off, only automatic
 * posts are disabled, so both the role and the NPCs write.
 */
export function getCommunityGenerationMode({
  autoRefreshBotPosts,
  autoRefreshNpcPosts,
}: CommunityServerSettings): CommunityGenerationMode {
  if (autoRefreshBotPosts === autoRefreshNpcPosts) return 'MIXED';
  return autoRefreshBotPosts ? 'CHARACTER' : 'NPC';
}
