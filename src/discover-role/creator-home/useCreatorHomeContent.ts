import { useCallback } from 'react';
import { useProfile } from '@/core/profile';
import { showRoleEdit } from '@/roles/contacts';
import { useCreatorProfile } from '@/roles/creators';
import { useCreatorPublicBots, useCreatorPublicProfile } from './data/publicHome';
import { useMyCreatorBots } from './data/useMyCreatorBots';

interface CreatorHomeParams {
  /** The id of the creator whose page is shown. By default, the user's own id. */
  creatorId?: string;
  /** The creator's name on the previous screen. Shown until the profile is loaded. */
  creatorName?: string;
}

/**
 * Returns the profile and the roles on a creator's page. Creators also see their own hidden roles.
 */
export function useCreatorHomeContent({ creatorId: requestedId, creatorName }: CreatorHomeParams) {
  const { id: userId, uid2, name: userName, avatar: userAvatar } = useProfile().profile;
  const { creatorProfile, isKnown, reload: reloadOwnProfile } = useCreatorProfile();
  const creatorId = requestedId?.trim() || userId || uid2 || '';
  const initialName = creatorName?.trim();
  const isOwner = showRoleEdit({ creator: creatorId, userId, uid2 });

  const ownRoles = useMyCreatorBots({ enabled: isOwner });
  const publicProfile = useCreatorPublicProfile(creatorId, !isOwner);
  const publicRoles = useCreatorPublicBots(creatorId, !isOwner);

  const roles = isOwner ? ownRoles : publicRoles;
  const requiredQueries = isOwner ? [ownRoles] : [publicProfile, publicRoles];
  const profile = isOwner
    ? {
        avatar: creatorProfile?.avatar || userAvatar,
        name: creatorProfile?.name || userName,
        bio: creatorProfile?.bio,
      }
    : {
        avatar: publicProfile.data?.avatar,
        name: publicProfile.data?.name || initialName,
        bio: publicProfile.data?.bio,
      };

  const { refetchFirstPage } = roles;
  const { refetch: reloadPublicProfile } = publicProfile;
  const reload = useCallback(() => {
    // Reload the creator's profile, not only the roles. Another device may have changed the
    // profile, and the next edit on this device would overwrite that change.
    if (isOwner) void reloadOwnProfile();
    else void reloadPublicProfile();
    void refetchFirstPage();
  }, [isOwner, reloadOwnProfile, reloadPublicProfile, refetchFirstPage]);

  return {
    ...profile,
    creatorId,
    isOwner,
    isBioKnown: isOwner ? isKnown : !!publicProfile.data,
    roles,
    title: profile.name || initialName || creatorId,
    isLoading: requiredQueries.some(({ isLoading }) => isLoading),
    isFailed: requiredQueries.some(({ isError }) => isError),
    reload,
  };
}
