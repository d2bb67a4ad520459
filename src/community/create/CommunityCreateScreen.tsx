import { useCommunity } from '../data';
import { PostComposer } from './PostComposer';

/**
 * The screen for writing a post in the community of the selected role. Each user has one draft per
 * role.
 */
export function CommunityCreateScreen() {
  const { activeRoleId, activeContact, profile, publishPost } = useCommunity();
  if (!activeRoleId) return <PostComposer author={profile} />;
  const draftKey = `${profile.id || 'guest'}:${activeRoleId}`;
  return (
    <PostComposer
      draftKey={draftKey}
      role={activeContact}
      author={profile}
      onPublish={(draft) => publishPost({ communityId: activeRoleId, ...draft })}
    />
  );
}
