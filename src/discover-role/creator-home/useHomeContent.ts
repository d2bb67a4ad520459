import { useCallback } from 'react';
import { useProfile } from '@/core/profile';
import { showRoleEdit } from '@/roles/contacts';
import { useCreatorProfile } from '@/roles/creators';
import { useCreatorPublicBots, useCreatorPublicProfile } from './data/publicHome';
import { useMyCreatorBots } from './data/useMyCreatorBots';

interface HomeParams {
  /** The owner of the home. By default, the user. */
  creatorId?: string;
  /** The name that the previous screen has shown, until the profile is loaded. */
  creatorName?: string;
}

/** The profile and the roles in a creator's home. Users see their own hidden roles, too. */
export function useHomeContent({ creatorId: requestedId, creatorName }: HomeParams) {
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
    // Load the profile as well. Another device may have changed it, and an edit here would
    // overwrite that change.
    if (isOwner) void reloadOwnProfile();
    else void reloadPublicProfile();
    void refetchFirstPage();
  }, [isOwner, reloadOwnProfile, reloadPublicProfile, refetchFirstPage]);

  return {
    ...profile,
    creatorId,
    isOwner,
    /** Whether the bio is loaded. */
    isBioKnown: isOwner ? isKnown : !!publicProfile.data,
    roles,
    title: profile.name || initialName || creatorId,
    isLoading: requiredQueries.some(({ isLoading }) => isLoading),
    isFailed: requiredQueries.some(({ isError }) => isError),
    reload,
  };
}
