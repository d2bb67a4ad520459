import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { updateRole } from '@/core/state';
import type { Contact } from '@/model';
import {
  fetchBotDetail,
  getReviewStatusAndImagesQueryKey,
  mergeBotDetail,
  pickRoleReviewStatusAndImages,
  type RoleReviewStatusAndImages,
} from '@/roles/contacts';

/**
 * How long fetched data counts as fresh. After a failed request, the app also waits this long
 * before the next request.
 */
const STALE_TIME_MS = 60_000;

/**
 * Fetches the state and images of a bot. If the server has deleted the bot, marks the stored role
 * as deleted.
 *
 * Resolves to null after a failure. If the promise rejected instead, React Query would not wait for
 * `STALE_TIME_MS` before the next request.
 */
async function fetchRoleReviewStatusAndImages(
  botId: string,
  roleId: string,
): Promise<RoleReviewStatusAndImages | null> {
  const result = await fetchBotDetail(botId);
  if (result.ok) return pickRoleReviewStatusAndImages(result.contact);
  if (result.notFound) updateRole(roleId, { sourceDeleted: true });
  return null;
}

/** Updates the stored role with its state and images from the server. */
function storeRoleReviewStatusAndImages(roleId: string, state: RoleReviewStatusAndImages): void {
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
 * Fetches the role's images and its state on the server, such as the review status. Returns
 * undefined until they are loaded.
 *
 * Also copies them from the query cache to the stored role, which the other screens show.
 */
export function useFetchRoleReviewStatusAndImages(
  contact: Contact | undefined,
  botId: string | undefined,
) {
  const id = contact?.id ?? '';
  const isEnabled = !!contact && !!botId && !contact.sourceDeleted;
  const { data, isFetching } = useQuery({
    queryKey: getReviewStatusAndImagesQueryKey(botId),
    queryFn: () => fetchRoleReviewStatusAndImages(botId ?? '', id),
    staleTime: STALE_TIME_MS,
    enabled: isEnabled,
  });

  // Store the state whenever the cache entry changes, because the role editor also updates this
  // entry after a save.
  useEffect(() => {
    if (!data || isFetching || !isEnabled) return;
    storeRoleReviewStatusAndImages(id, data);
  }, [data, isFetching, isEnabled, id]);

  return data ?? undefined;
}
