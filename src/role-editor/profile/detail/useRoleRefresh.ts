import { skipToken, useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { updateRole } from '@/core/state';
import type { Contact } from '@/model';
import {
  fetchBotDetail,
  getBotDetailQueryKey,
  isFirstReviewBlocked,
  isRoleEditBlocked,
  pickRoleReviewStatusAndImages,
  resolveBotDetailId,
  type RoleReviewStatusAndImages,
} from '@/roles/contacts';

const STALE_TIME_MS = 60_000;

/**
 * Fetches the review status and images of a bot, the server's record of a role. If the server has
 * deleted the bot, the result contains only `sourceDeleted`.
 */
async function fetchReviewStatusAndImages(botId: string): Promise<RoleReviewStatusAndImages> {
  const result = await fetchBotDetail(botId);
  if (result.ok) return pickRoleReviewStatusAndImages(result.contact);
  if (result.notFound) return { sourceDeleted: true };
  // Reject, so that the query cache keeps the state from an earlier request.
  throw new Error('The state of the role could not be fetched');
}

/**
 * Updates a role's images and review status on this device from the server. Returns whether editing
 * is blocked, and whether the role's first review is pending or was rejected.
 */
export function useRoleRefresh(role: Contact) {
  const botId = role.sourceDeleted ? undefined : resolveBotDetailId(role);
  const { data, isSuccess, isFetching } = useQuery({
    queryKey: getBotDetailQueryKey(botId),
    queryFn: botId ? () => fetchReviewStatusAndImages(botId) : skipToken,
    staleTime: STALE_TIME_MS,
    retry: false,
  });

  // Other screens also write to this cache entry, so update the role whenever the entry changes,
  // not only after a request. During a request and after a failure, the entry may be outdated.
  const latestData = isSuccess && !isFetching ? data : undefined;
  useEffect(() => {
    if (!latestData) return;
    // `settingVersion` is the version of the role's texts, which are not updated here.
    const { settingVersion, ...statusAndImages } = latestData;
    updateRole(role.id, statusAndImages);
  }, [latestData, role.id]);

  const reviewStatus = data ?? role;
  return {
    isEditBlocked: isRoleEditBlocked(reviewStatus),
    isFirstReviewBlocked: isFirstReviewBlocked(reviewStatus),
  };
}
