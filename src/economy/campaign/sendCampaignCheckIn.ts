import { apiClient, apiPath, mayServerHaveProcessedRequest, waitWithTimeout } from '@/core/api';
import { getCheckinCurrent, type CampaignRewardItem } from '@/core/campaigns';
import { logger } from '@/core/diagnostics';
import { rejectIfAborted, throwIfAborted } from '@/core/events';
import { CHECKIN_STATUSES_WITHOUT_TOAST } from './checkinFailure';

export interface LimitedCheckinResult {
  reward?: { items?: CampaignRewardItem[] };
  /** The stored record of this check-in, which contains a copy of the reward. */
  record?: { rewardSnapshot?: CampaignRewardItem[] };
}

/**
 * Checks the user in. "Limited" means that the campaign runs only for a limited time. Use
 * `sendCampaignCheckIn` instead, which still finds the reward if the response is lost.
 */
export const doLimitedCheckin = (key: string) =>
  apiClient.post<LimitedCheckinResult>(
    apiPath`/v1/campaign/limitedCheckinCampaigns/${key}/checkin`,
    {},
    { hideErrorStatuses: CHECKIN_STATUSES_WITHOUT_TOAST },
  );

/**
 * Resolves to today's reward, or to `undefined` if the server does not confirm the check-in. Never
 * rejects. Does not use the query cache, which may share a request that began before the check-in.
 */
async function fetchRewardAfterLostResponse(
  campaignKey: string,
): Promise<CampaignRewardItem[] | undefined> {
  const response = await waitWithTimeout(getCheckinCurrent().catch(() => undefined));
  const campaign = response?.items?.find(({ key }) => key === campaignKey);
  if (!campaign?.checkedInToday) return undefined;
  return campaign.rewards.find(({ day }) => day === campaign.completedDays)?.items ?? [];
}

/**
 * Sends the check-in for today, and resolves to the reward. If the response is lost, finds out
 * whether the server has counted the check-in. Rejects if the check-in did not count, or if
 * `signal` is aborted.
 */
export async function sendCampaignCheckIn(
  campaignKey: string,
  signal: AbortSignal,
): Promise<CampaignRewardItem[]> {
  try {
    const { reward, record } = await rejectIfAborted(signal, doLimitedCheckin(campaignKey));
    return reward?.items ?? record?.rewardSnapshot ?? [];
  } catch (error) {
    throwIfAborted(signal);
    logger.error('中秋打卡失败:', error);
    if (!mayServerHaveProcessedRequest(error)) throw error;
    const reward = await rejectIfAborted(signal, fetchRewardAfterLostResponse(campaignKey));
    if (!reward) throw error;
    return reward;
  }
}
