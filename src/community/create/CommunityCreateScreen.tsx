import { useCommunity } from '../data';
import { PostComposer } from './PostComposer';

/** Where the user writes into the active role's community. Each user and role has one draft. */
export function CommunityCreateScreen() {
  const community = useCommunity();
  const { activeRoleId, profile } = community;
  const draftKey = activeRoleId ? `${profile.id || 'guest'}:${activeRoleId}` : undefined;
  return <PostComposer key={draftKey} draftKey={draftKey} community={community} />;
}
