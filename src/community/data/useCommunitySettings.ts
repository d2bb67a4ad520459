import { useQuery } from '@tanstack/react-query';
import { activeCommunityRoleIdAtom, useAtomValue } from '@/core/state';
import type { CommunityAutoPostSettings } from '../api';
import { changeCommunitySettings } from './changeCommunitySettings';
import { communityInfoQuery } from './communityQueries';
import { useCommunityRole } from './useCommunityRole';

/** The settings for automatic posts in the community of the selected role. */
export function useCommunitySettings() {
  const activeRoleId = useAtomValue(activeCommunityRoleIdAtom);
  const { contact, owner, hasCommunity } = useCommunityRole(activeRoleId);
  // The feed has usually loaded the settings already. `staleTime: Infinity` uses them without
  // another request.
  const { data, isLoadingError, refetch } = useQuery({
    ...communityInfoQuery(owner),
    enabled: hasCommunity,
    staleTime: Infinity,
  });
  return {
    contact,
    /** Undefined until the settings are loaded. */
    settings: data?.settings,
    isLoadingError,
    reload: refetch,
    updateSettings: async (changes: Partial<CommunityAutoPostSettings>): Promise<void> => {
      if (hasCommunity) await changeCommunitySettings(owner, changes);
    },
  };
}
