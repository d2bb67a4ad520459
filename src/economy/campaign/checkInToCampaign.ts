import { getFailureMessage } from '@/ai/jobs/getFailureMessage';
import { mayHaveSucceeded, SERVER_ERROR_TEXT, showErrorToast, waitWithTimeout } from '@/core/api';
import {
  limitedCheckinQuery,
  type CampaignRewardItem,
  type LimitedCheckinCampaign,
} from '@/core/campaigns';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient } from '@/core/query';
import { toast } from '@/platform/toast';
import { reloadAssets } from '../wallet/reloadAssets';
import {
  getCheckinErrorToast,
  isCheckinApiToastHidden,
  isCheckinEndedError,
} from './checkinFailure';
import { doLimitedCheckin, type LimitedCheckinResult } from './limitedCheckinApi';
import { getPirraAmount, getRewardBubbleId } from './rewards';

const reloadCampaignAndBalance = () =>
  Promise.all([waitWithTimeout(queryClient.refetchQueries(limitedCheckinQuery)), reloadAssets()]);

/**
 * After a check-in whose response was lost, fetches the campaign again to find out whether the
 * server has counted the check-in. Never rejects. Resolves to the reward, or to `undefined` if the
 * check-in did not count.
 */
async function fetchRewardOfLostCheckIn(
  campaignBefore: LimitedCheckinCampaign,
): Promise<CampaignRewardItem[] | undefined> {
  const request = queryClient.fetchQuery(limitedCheckinQuery).catch(() => undefined);
  const response = await waitWithTimeout(request);
  const campaign = response?.items?.find(({ key }) => key === campaignBefore.key);
  const today = (campaignBefore.completedDays ?? 0) + 1;
  if (campaign?.completedDays !== today) return undefined;
  return campaign.rewards.find(({ day }) => day === today)?.items ?? [];
}

function showCheckInFailure(error: unknown): void {
  if (isCheckinEndedError(error)) {
    toast.error(i18n.t('很遺憾，本活動已結束'), { id: 'mid-autumn-checkin-ended' });
    return;
  }
  const serverText = getCheckinErrorToast(error);
  if (serverText && !isCheckinApiToastHidden(error)) {
    showErrorToast(error, getFailureMessage(error, SERVER_ERROR_TEXT));
    return;
  }
  const text = serverText
    ? i18n.t(serverText, { defaultValue: serverText })
    : i18n.t('签到失败，请稍后重试');
  toast.error(text, { id: 'mid-autumn-checkin-failed' });
}

/**
 * Checks in to the campaign for today, and shows the result in a toast. Never rejects. If the
 * check-in has unlocked a chat bubble (a style for messages), resolves to the id of the bubble.
 */
export async function checkInToCampaign(
  campaign: LimitedCheckinCampaign,
): Promise<string | undefined> {
  const signal = getSessionSignal();

  let result: LimitedCheckinResult;
  try {
    result = await doLimitedCheckin(campaign.key);
  } catch (error) {
    if (signal.aborted) return undefined;
    logger.error('中秋打卡失败:', error);
    const rewardItems = mayHaveSucceeded(error)
      ? await fetchRewardOfLostCheckIn(campaign)
      : undefined;
    if (signal.aborted) return undefined;
    if (!rewardItems) {
      showCheckInFailure(error);
      // The server also rejects the check-in if the user has already checked in on another device.
      // Load the data that this may have changed.
      await reloadCampaignAndBalance();
      return undefined;
    }
    result = { reward: { items: rewardItems } };
  }
  if (signal.aborted) return undefined;

  const amount = getPirraAmount(result.reward?.items);
  toast.success(
    amount
      ? i18n.t('中秋好禮送達，{{count}} Pirra 已入帳！', { count: amount })
      : i18n.t('打卡成功'),
    { id: 'mid-autumn-checkin-success' },
  );
  await reloadCampaignAndBalance();
  if (signal.aborted) return undefined;
  return getRewardBubbleId(result.reward?.items ?? result.record?.rewardSnapshot);
}
