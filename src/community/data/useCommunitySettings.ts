import { useQuery } from '@tanstack/react-query';
import { activeCommunityRoleIdAtom, useAtomValue } from '@/core/state';
import type { CommunityServerSettings } from '../api';
import { changeSettings } from './changeSettings';
import { infoQuery } from './communityQueries';
import { useCommunityRole } from './useCommunityRole';

/** The settings for automatic posts in the community of the active role. */
export function useCommunitySettings() {
  const activeRoleId = useAtomValue(activeCommunityRoleIdAtom);
  const { contact, owner, hasCommunity } = useCommunityRole(activeRoleId);
  // Usually the feed has already loaded the settings, so use the cached ones. Without them, the
  // first press on a switch could overwrite settings that the user has not seen.
  const { data } = useQuery({ ...infoQuery(owner), enabled: hasCommunity, staleTime: Infinity });
  return {
    contact,
    settings: data?.settings,
    updateSettings: async (changes: Partial<CommunityServerSettings>): Promise<void> => {
      if (hasCommunity) await changeSettings(owner, changes);
    },
  };
}
