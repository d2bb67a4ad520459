import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { updateRole } from '@/core/state';
import type { Contact } from '@/model';
import {
  fetchBotDetail,
  getBotDetailQueryKey,
  pickRoleReviewStatusAndImages,
  resolveBotDetailId,
  type RoleReviewStatusAndImages,
} from '@/roles/contacts';

const STALE_TIME_MS = 60_000;

/**
 * Fetches the state and images of a bot, the server's record of a role. If the server has deleted
 * the bot, `sourceDeleted` is true in the result.
 */
async function fetchReviewStatusAndImages(botId: string): Promise<RoleReviewStatusAndImages> {
  const result = await fetchBotDetail(botId);
  if (result.ok) return pickRoleReviewStatusAndImages(result.contact);
  if (result.notFound) return { sourceDeleted: true };
  // Reject, so that the query cache keeps the state from an earlier request.
  throw new Error('The state of the role could not be fetched');
}

/**
 * Fetches a role's images and the fields that the server sets, such as the review status. Also
 * stores them in the role on this device, for the other screens. Returns them, or `role` if they
 * are not known yet.
 */
export function useFetchRoleReviewStatusAndImages(role: Contact): RoleReviewStatusAndImages {
  const { id, sourceDeleted } = role;
  const botId = resolveBotDetailId(role);
  const isEnabled = !!botId && !sourceDeleted;
  const { data, isSuccess, isFetching } = useQuery({
    queryKey: getBotDetailQueryKey(botId),
    queryFn: () => fetchReviewStatusAndImages(botId ?? ''),
    staleTime: STALE_TIME_MS,
    retry: false,
    enabled: isEnabled,
  });

  // Update the role on this device whenever the cache entry changes, because the role editor also
  // updates this entry after a save. Wait during a request and after a failure, because the entry
  // may then be outdated.
  const isUpToDate = isEnabled && isSuccess && !isFetching;
  useEffect(() => {
    if (!isUpToDate || !data) return;
    // `settingVersion` is the version of the role's texts, which are not updated here.
    const { settingVersion, ...stateAndImages } = data;
    updateRole(id, stateAndImages);
  }, [data, isUpToDate, id]);

  return data ?? role;
}
