import { useCallback } from 'react';
import { useProfile } from '@/core/profile';
import { showRoleEdit } from '@/roles/contacts';
import { useCreatorProfile } from '@/roles/creators';
import { useCreatorPublicBots, useCreatorPublicProfile } from './data/publicHome';
import { useMyCreatorBots } from './data/useMyCreatorBots';

interface HomeAddress {
  /** The owner of the home. By default, the user. */
  creatorId?: string;
  /** The name that the previous screen has shown, until the profile is loaded. */
  creatorName?: string;
}

interface Reading {
  isLoading: boolean;
  isError: boolean;
}

/** The profile and the roles in a creator's home. Users see their own hidden roles, too. */
export function useHomeContent({ creatorId: wantedId, creatorName }: HomeAddress) {
  const { id: userId, uid2, name: userName, avatar: userAvatar } = useProfile().profile;
  const { creatorProfile, isKnown, reload: reloadOwnFace } = useCreatorProfile();
  const creatorId = wantedId?.trim() || userId || uid2 || '';
  const givenName = creatorName?.trim();
  const isOwner = showRoleEdit({ creator: creatorId, userId, uid2 });

  const own = useMyCreatorBots({ enabled: isOwner });
  const face = useCreatorPublicProfile(creatorId, !isOwner);
  const shown = useCreatorPublicBots(creatorId, !isOwner);

  const roles = isOwner ? own : shown;
  const readings: Reading[] = isOwner ? [own] : [face, shown];
  const person = isOwner
    ? {
        avatar: creatorProfile?.avatar || userAvatar,
        name: creatorProfile?.name || userName,
        bio: creatorProfile?.bio,
      }
    : { avatar: face.data?.avatar, name: face.data?.name || givenName, bio: face.data?.bio };

  const { refetchFirstPage } = roles;
  const { refetch: refetchFace } = face;
  const reload = useCallback(() => {
    // Load the profile as well. Another device may have changed it, and an edit here would
    // overwrite that change.
    void (isOwner ? reloadOwnFace() : refetchFace());
    void refetchFirstPage();
  }, [isOwner, reloadOwnFace, refetchFace, refetchFirstPage]);

  return {
    ...person,
    creatorId,
    isOwner,
    /** Whether the bio is loaded. */
    isBioKnown: isOwner ? isKnown : !!face.data,
    roles,
    title: person.name || givenName || creatorId,
    isLoading: readings.some(({ isLoading }) => isLoading),
    isFailed: readings.some(({ isError }) => isError),
    reload,
  };
}
