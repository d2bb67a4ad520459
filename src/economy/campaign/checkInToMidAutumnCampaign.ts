import { getFailureMessage } from '@/ai/jobs/getFailureMessage';
import { SERVER_ERROR_TEXT, showErrorToast, waitWithTimeout } from '@/core/api';
import {
  limitedCheckinCampaignsQuery,
  type CampaignRewardItem,
  type LimitedCheckinCampaign,
} from '@/core/campaigns';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient } from '@/core/query';
import { toast } from '@/platform/toast';
import { reloadBalance } from '../wallet/reloadBalance';
import { classifyCheckinFailure } from './checkinFailure';
import { getPirraAmount, getUnlockedBubbleStyleId } from './rewards';
import { sendCampaignCheckIn } from './sendCampaignCheckIn';

const reloadCampaignAndBalance = () =>
  Promise.all([
    waitWithTimeout(queryClient.refetchQueries(limitedCheckinCampaignsQuery)),
    reloadBalance(),
  ]);

function showCheckInFailure(error: unknown): void {
  const failure = classifyCheckinFailure(error);
  const toastOptions = { id: 'mid-autumn-checkin-failed' };
  switch (failure.kind) {
    case 'campaignEnded':
      toast.error(i18n.t('很遺憾，本活動已結束'), { id: 'mid-autumn-checkin-ended' });
      break;
    case 'rejected':
      toast.error(i18n.t(failure.reason, { defaultValue: failure.reason }), toastOptions);
      break;
    case 'unavailable':
      showErrorToast(error, getFailureMessage(error, SERVER_ERROR_TEXT));
      break;
    case 'unknown':
      toast.error(i18n.t('签到失败，请稍后重试'), toastOptions);
  }
}

function showCheckInSuccess(amount: number | undefined): void {
  const text = amount
    ? i18n.t('中秋好禮送達，{{count}} Pirra 已入帳！', { count: amount })
    : i18n.t('打卡成功');
  toast.success(text, { id: 'mid-autumn-checkin-success' });
}

/**
 * Checks in to the Mid-Autumn campaign for today, and shows the result in a toast. Never rejects. If
 * the check-in has unlocked a chat bubble (a style for messages), resolves to the id of the bubble.
 */
export async function checkInToMidAutumnCampaign(
  campaign: LimitedCheckinCampaign,
): Promise<string | undefined> {
  const signal = getSessionSignal();

  let reward: CampaignRewardItem[];
  try {
    reward = await sendCampaignCheckIn(campaign.key, signal);
  } catch (error) {
    if (signal.aborted) return undefined;
    showCheckInFailure(error);
    // The server also rejects the check-in if the user has already checked in on another device. So
    // reload the campaign and the balance, which may have changed.
    await reloadCampaignAndBalance();
    return undefined;
  }

  showCheckInSuccess(getPirraAmount(reward));
  await reloadCampaignAndBalance();
  return signal.aborted ? undefined : getUnlockedBubbleStyleId(reward);
}
