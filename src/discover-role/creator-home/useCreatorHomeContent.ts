import { useProfile } from '@/core/profile';
import { showRoleEdit } from '@/roles/contacts';
import { useCreatorProfile } from '@/roles/creators';
import type { AvatarProps } from '@/ui/kit';
import { useCreatorPublicBots, useCreatorPublicProfile } from './data/publicHome';
import { useMyCreatorBots } from './data/useMyCreatorBots';

interface CreatorHomeContent {
  profile: {
    avatar: AvatarProps['uri'];
    name?: string;
    bio?: string;
    /** Whether the name and the bio are loaded. */
    isLoaded: boolean;
  };
  roles: ReturnType<typeof useMyCreatorBots>;
  isLoading: boolean;
  isFailed: boolean;
  /** Loads the profile and the first page of roles again. */
  reload: () => void;
}

/** Returns the signed-in user's own page, which also contains hidden roles. */
function useOwnHomeContent(enabled: boolean): CreatorHomeContent {
  const { profile } = useProfile();
  const { creatorProfile, isKnown, reload: reloadProfile } = useCreatorProfile();
  const roles = useMyCreatorBots({ enabled });
  return {
    profile: {
      avatar: creatorProfile?.avatar || profile.avatar,
      name: creatorProfile?.name || profile.name,
      bio: creatorProfile?.bio,
      isLoaded: isKnown,
    },
    roles,
    // Without the creator profile, the page shows the user's own name and avatar. So the page only
    // needs the roles.
    isLoading: roles.isLoading,
    isFailed: roles.isError,
    reload: () => {
      // Another device may have changed the profile. Without this request, the next edit on this
      // device would overwrite that change.
      void reloadProfile();
      void roles.refetchFirstPage();
    },
  };
}

/** Returns the page of another creator. `initialName` is shown until the profile is loaded. */
function usePublicHomeContent(
  creatorId: string,
  initialName: string | undefined,
  enabled: boolean,
): CreatorHomeContent {
  const profile = useCreatorPublicProfile(creatorId, enabled);
  const roles = useCreatorPublicBots(creatorId, enabled);
  return {
    profile: {
      avatar: profile.data?.avatar,
      name: profile.data?.name || initialName,
      bio: profile.data?.bio,
      isLoaded: !!profile.data,
    },
    roles,
    isLoading: profile.isLoading || roles.isLoading,
    isFailed: profile.isError || roles.isError,
    reload: () => {
      void profile.refetch();
      void roles.refetchFirstPage();
    },
  };
}

interface CreatorHomeParams {
  /** The id of the creator whose page is shown. By default, the user's own id. */
  creatorId?: string;
  /** The creator's name from the previous screen. Used while the profile's name is missing. */
  creatorName?: string;
}

/** Returns the profile and the roles on a creator's page. */
export function useCreatorHomeContent({ creatorId: requestedId, creatorName }: CreatorHomeParams) {
  const { id: userId, uid2 } = useProfile().profile;
  const creatorId = requestedId?.trim() || userId || uid2 || '';
  const initialName = creatorName?.trim();
  // Despite its name, `showRoleEdit` only compares the ids.
  const isOwner = showRoleEdit({ creator: creatorId, userId, uid2 });

  // Hooks cannot be called conditionally, so call both hooks. The last argument says whether the
  // hook loads the creator's roles.
  const ownHome = useOwnHomeContent(isOwner);
  const publicHome = usePublicHomeContent(creatorId, initialName, !isOwner);
  const content = isOwner ? ownHome : publicHome;
  return {
    ...content,
    creatorId,
    isOwner,
    title: content.profile.name || initialName || creatorId,
  };
}
