import { getFailureMessage } from '@/ai/jobs/getFailureMessage';
import { mayHaveSucceeded, SERVER_ERROR_TEXT, showErrorToast, waitWithTimeout } from '@/core/api';
import {
  limitedCheckinQuery,
  type CampaignRewardItem,
  type LimitedCheckinCampaign,
} from '@/core/campaigns';
import { logger } from '@/core/diagnostics';
import { getSessionSignal, rejectIfAborted, throwIfAborted } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient } from '@/core/query';
import { toast } from '@/platform/toast';
import { reloadBalance } from '../wallet/reloadBalance';
import {
  getCheckinErrorToast,
  isCheckinApiToastHidden,
  isCheckinEndedError,
} from './checkinFailure';
import { doLimitedCheckin, type LimitedCheckinResult } from './limitedCheckinApi';
import { getPirraAmount, getUnlockedChatBubbleId } from './rewards';

const reloadCampaignAndBalance = () =>
  Promise.all([waitWithTimeout(queryClient.refetchQueries(limitedCheckinQuery)), reloadBalance()]);

/**
 * After a check-in whose response was lost, fetches the campaign again to find out whether the
 * server has counted the check-in. Never rejects. Resolves to the reward, or to `undefined` if the
 * check-in did not count.
 */
async function fetchRewardAfterLostResponse(
  campaignBefore: LimitedCheckinCampaign,
): Promise<CampaignRewardItem[] | undefined> {
  const request = queryClient.fetchQuery(limitedCheckinQuery).catch(() => undefined);
  const response = await waitWithTimeout(request);
  const campaign = response?.items?.find(({ key }) => key === campaignBefore.key);
  const today = (campaignBefore.completedDays ?? 0) + 1;
  if (campaign?.completedDays !== today) return undefined;
  return campaign.rewards.find(({ day }) => day === today)?.items ?? [];
}

/**
 * Sends the check-in. If only the response was lost, resolves to the reward nevertheless. Rejects
 * if the check-in did not count or the session has ended.
 */
async function sendCampaignCheckIn(
  campaign: LimitedCheckinCampaign,
  signal: AbortSignal,
): Promise<LimitedCheckinResult> {
  try {
    return await doLimitedCheckin(campaign.key);
  } catch (error) {
    throwIfAborted(signal);
    logger.error('中秋打卡失败:', error);
    if (!mayHaveSucceeded(error)) throw error;
    const items = await fetchRewardAfterLostResponse(campaign);
    if (!items) throw error;
    return { reward: { items } };
  }
}

function showCheckInFailure(error: unknown): void {
  if (isCheckinEndedError(error)) {
    toast.error(i18n.t('很遺憾，本活動已結束'), { id: 'mid-autumn-checkin-ended' });
    return;
  }
  const errorText = getCheckinErrorToast(error);
  // The API client shows no toast if the server has rejected the check-in. In that case,
  // `errorText` tells the user the reason.
  const isReasonForUser = isCheckinApiToastHidden(error);
  if (errorText && !isReasonForUser) {
    // The connection or the server has failed. `errorText` is written for developers, so show a
    // general text instead.
    showErrorToast(error, getFailureMessage(error, SERVER_ERROR_TEXT));
    return;
  }
  const text = errorText ?? '签到失败，请稍后重试';
  toast.error(i18n.t(text, { defaultValue: text }), { id: 'mid-autumn-checkin-failed' });
}

function showCheckInSuccess(amount: number | undefined): void {
  const text = amount
    ? i18n.t('中秋好禮送達，{{count}} Pirra 已入帳！', { count: amount })
    : i18n.t('打卡成功');
  toast.success(text, { id: 'mid-autumn-checkin-success' });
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
    result = await rejectIfAborted(signal, sendCampaignCheckIn(campaign, signal));
  } catch (error) {
    if (signal.aborted) return undefined;
    showCheckInFailure(error);
    // The server also rejects the check-in if the user has already checked in on another device. So
    // reload the campaign and the balance, which may have changed.
    await reloadCampaignAndBalance();
    return undefined;
  }

  showCheckInSuccess(getPirraAmount(result.reward?.items));
  await reloadCampaignAndBalance();
  if (signal.aborted) return undefined;
  return getUnlockedChatBubbleId(result.reward?.items ?? result.record?.rewardSnapshot);
}
