import { View } from 'react-native';
import { RoleNotFound } from '@/ui/kit';
import { useCommunity } from '../data';
import { PostComposer } from './PostComposer';

/**
 * The screen for writing a post in the community of the selected role. Each user has one draft per
 * role.
 */
export function CommunityCreateScreen() {
  const { activeContact: role, profile, publishPost } = useCommunity();
  if (!role) {
    return (
      <View className="flex-1 bg-surface dark:bg-black">
        <RoleNotFound />
      </View>
    );
  }
  const draftKey = `${profile.id || 'guest'}:${role.id}`;
  return (
    <PostComposer
      key={draftKey}
      draftKey={draftKey}
      role={role}
      author={profile}
      onPublish={(draft) => publishPost({ communityId: role.id, ...draft })}
    />
  );
}
