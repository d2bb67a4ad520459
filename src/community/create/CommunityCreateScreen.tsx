import { useCommunity } from '../data';
import { PostComposer } from './PostComposer';

/**
 * The screen for writing a post in the community of the active role. Each user has one draft per
 * role.
 */
export function CommunityCreateScreen() {
  const community = useCommunity();
  const { activeRoleId, profile } = community;
  const draftKey = activeRoleId ? `${profile.id || 'guest'}:${activeRoleId}` : undefined;
  return <PostComposer key={draftKey} draftKey={draftKey} community={community} />;
}
