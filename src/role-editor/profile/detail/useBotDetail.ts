import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { updateRole } from '@/core/state';
import type { Contact } from '@/model';
import {
  fetchBotDetail,
  getBotStateKey,
  mergeBotDetail,
  pickBotState,
  type BotState,
} from '@/roles/contacts';

/** How long to wait before the role is fetched again, even if the request has failed. */
const STALE_TIME_MS = 60_000;

const markRoleDeleted = (roleId: string): void => updateRole(roleId, { sourceDeleted: true });

/** Updates the stored role with its state and images from the server. */
function storeBotState(roleId: string, state: BotState): void {
  updateRole(roleId, (role) => ({
    ...mergeBotDetail(role, state, 'runtime'),
    id: role.id,
    serverId: role.serverId,
    // Keep the old version, because it belongs to the role's texts, which are not updated here.
    settingVersion: role.settingVersion,
  }));
}

/**
 * Fetches the role's images and its state, such as the review status. Stores them in the role, and
 * returns them. Returns undefined until the data has been loaded.
 */
export function useBotDetail(contact: Contact | undefined, botId: string | undefined) {
  const id = contact?.id ?? '';
  const isEnabled = !!contact && !!botId && !contact.sourceDeleted;
  const { data, isFetching } = useQuery({
    queryKey: getBotStateKey(botId),
    queryFn: async (): Promise<BotState | null> => {
      const result = await fetchBotDetail(botId ?? '');
      if (result.ok) return pickBotState(result.contact);
      if (result.notFound) markRoleDeleted(id);
      // After a failure, return null instead of rejecting. React Query caches null, so the next
      // request is only sent after `staleTime`.
      return null;
    },
    staleTime: STALE_TIME_MS,
    enabled: isEnabled,
  });

  // Do this in an effect instead of the query function, because not all data comes from that
  // function: after a save, the role editor writes the server's response to the same cache entry.
  useEffect(() => {
    if (!data || isFetching || !isEnabled) return;
    storeBotState(id, data);
  }, [data, isFetching, isEnabled, id]);

  return data ?? undefined;
}
