import { waitWithTimeout } from '@/core/api';
import { limitedCheckinCampaignsQuery, type CampaignRewardItem } from '@/core/campaigns';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient } from '@/core/query';
import { toast } from '@/platform/toast';
import { reloadBalance } from '../wallet/reloadBalance';
import { showCampaignCheckInFailure } from './checkinFailure';
import { getPirraAmount, getUnlockedBubbleStyleId } from './rewards';
import { sendCampaignCheckIn } from './sendCampaignCheckIn';

const reloadCampaignAndBalance = () =>
  Promise.all([
    waitWithTimeout(queryClient.refetchQueries(limitedCheckinCampaignsQuery)),
    reloadBalance(),
  ]);

function showCheckInSuccess(amount: number | undefined): void {
  const text = amount
    ? i18n.t('中秋好禮送達，{{count}} Pirra 已入帳！', { count: amount })
    : i18n.t('打卡成功');
  toast.success(text, { id: 'mid-autumn-checkin-success' });
}

/**
 * Checks in to the Mid-Autumn campaign for today, and shows the result in a toast. Never rejects.
 * Resolves to the id of the chat bubble (a style for messages) that the check-in has unlocked, or to
 * undefined if there is no new bubble.
 */
export async function checkInToMidAutumnCampaign(campaignKey: string): Promise<string | undefined> {
  const signal = getSessionSignal();
  let reward: CampaignRewardItem[];
  try {
    reward = await sendCampaignCheckIn(campaignKey, signal);
  } catch (error) {
    if (signal.aborted) return undefined;
    showCampaignCheckInFailure(error);
    // The server also rejects the check-in if the user has already checked in on another device. So
    // reload the campaign and the balance, which may have changed.
    await reloadCampaignAndBalance();
    return undefined;
  }

  showCheckInSuccess(getPirraAmount(reward));
  await reloadCampaignAndBalance();
  return signal.aborted ? undefined : getUnlockedBubbleStyleId(reward);
}
