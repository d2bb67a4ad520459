import { useQuery } from '@tanstack/react-query';
import { activeCommunityRoleIdAtom, useAtomValue } from '@/core/state';
import type { CommunityServerSettings } from '../api';
import { changeSettings } from './changeSettings';
import { infoQuery } from './communityQueries';
import { useCommunityRole } from './useCommunityRole';

/** Who may post by itself in the active role's community. */
export function useCommunitySettings() {
  const activeRoleId = useAtomValue(activeCommunityRoleIdAtom);
  const { contact, owner, isKnown } = useCommunityRole(activeRoleId);
  // Read only after a reload, when the feed has not done so: the first tap would otherwise
  // overwrite switches that nobody has seen.
  const { data } = useQuery({ ...infoQuery(owner), enabled: isKnown, staleTime: Infinity });
  return {
    contact,
    settings: data?.settings,
    updateSettings: async (changes: Partial<CommunityServerSettings>): Promise<void> => {
      if (isKnown) await changeSettings(owner, changes);
    },
  };
}
