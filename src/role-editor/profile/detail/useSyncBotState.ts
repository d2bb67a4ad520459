import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { updateRole } from '@/core/state';
import type { Contact } from '@/model';
import {
  fetchBotDetail,
  getBotStateQueryKey,
  mergeBotDetail,
  pickBotState,
  type BotState,
} from '@/roles/contacts';

/** How long to wait before the role is fetched again, even if the request has failed. */
const STALE_TIME_MS = 60_000;

/**
 * Fetches the state and images of a bot. If the server has deleted the bot, marks the stored role
 * as deleted. After any failure, resolves to null instead of rejecting: React Query caches null, so
 * the next request is only sent after `STALE_TIME_MS`.
 */
async function fetchBotState(botId: string, roleId: string): Promise<BotState | null> {
  const result = await fetchBotDetail(botId);
  if (result.ok) return pickBotState(result.contact);
  if (result.notFound) updateRole(roleId, { sourceDeleted: true });
  return null;
}

/** Updates the stored role with its state and images from the server. */
function storeBotState(roleId: string, state: BotState): void {
  updateRole(roleId, (role) => ({
    ...mergeBotDetail(role, state, 'runtime'),
    id: role.id,
    serverId: role.serverId,
    // Keep the old version number, because it belongs to the role's texts, which are not updated
    // here.
    settingVersion: role.settingVersion,
  }));
}

/**
 * Updates the stored role with its images and its state from the server, such as the review status.
 * Also returns these fields, or undefined until they are loaded.
 */
export function useSyncBotState(contact: Contact | undefined, botId: string | undefined) {
  const id = contact?.id ?? '';
  const isEnabled = !!contact && !!botId && !contact.sourceDeleted;
  const { data, isFetching } = useQuery({
    queryKey: getBotStateQueryKey(botId),
    queryFn: () => fetchBotState(botId ?? '', id),
    staleTime: STALE_TIME_MS,
    enabled: isEnabled,
  });

  // Store the state in an effect instead of in `fetchBotState`, because the role editor also writes
  // the state to this cache entry after a save.
  useEffect(() => {
    if (!data || isFetching || !isEnabled) return;
    storeBotState(id, data);
  }, [data, isFetching, isEnabled, id]);

  return data ?? undefined;
}
