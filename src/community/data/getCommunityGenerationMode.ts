import type { CommunityGenerationMode, CommunityServerSettings } from '../api';

/** With both switches off, everybody posts as well: a generation that the user asks for is one. */
export function getCommunityGenerationMode({
  autoRefreshBotPosts,
  autoRefreshNpcPosts,
}: CommunityServerSettings): CommunityGenerationMode {
  if (autoRefreshBotPosts === autoRefreshNpcPosts) return 'MIXED';
  return autoRefreshBotPosts ? 'CHARACTER' : 'NPC';
}
