import { getFailureWords } from '@/ai/jobs/getFailureWords';
import { mayHaveHappened, SERVER_TROUBLE, tellOnce, waitBriefly } from '@/core/api';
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
import { getBubbleId, getPirraAmount } from './rewards';

const reload = () =>
  Promise.all([waitBriefly(queryClient.refetchQueries(limitedCheckinQuery)), reloadAssets()]);

/** What a check-in has paid whose answer was lost; nothing when it was not carried out. */
async function findReward(
  before: LimitedCheckinCampaign,
): Promise<CampaignRewardItem[] | undefined> {
  const reading = queryClient.fetchQuery(limitedCheckinQuery).catch(() => undefined);
  const campaign = (await waitBriefly(reading))?.items?.find(({ key }) => key === before.key);
  const day = (before.completedDays ?? 0) + 1;
  if (campaign?.completedDays !== day) return undefined;
  return campaign.rewards.find((reward) => reward.day === day)?.items ?? [];
}

function tellFailure(error: unknown): void {
  if (isCheckinEndedError(error)) {
    toast.error(i18n.t('很遺憾，本活動已結束'), { id: 'mid-autumn-checkin-ended' });
    return;
  }
  const words = getCheckinErrorToast(error);
  if (words && !isCheckinApiToastHidden(error)) {
    tellOnce(error, getFailureWords(error, SERVER_TROUBLE));
    return;
  }
  toast.error(words ? i18n.t(words, { defaultValue: words }) : i18n.t('签到失败，请稍后重试'), {
    id: 'mid-autumn-checkin-failed',
  });
}

/** Checks in for today, tells the user, and answers the chat bubble that this has unlocked. */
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
    const items = mayHaveHappened(error) ? await findReward(campaign) : undefined;
    if (signal.aborted) return undefined;
    if (!items) {
      tellFailure(error);
      // A refusal may come from what another device has done.
      await reload();
      return undefined;
    }
    result = { reward: { items } };
  }
  if (signal.aborted) return undefined;

  const amount = getPirraAmount(result.reward?.items);
  toast.success(
    amount
      ? i18n.t('中秋好禮送達，{{count}} Pirra 已入帳！', { count: amount })
      : i18n.t('打卡成功'),
    { id: 'mid-autumn-checkin-success' },
  );
  await reload();
  if (signal.aborted) return undefined;
  return getBubbleId(result.reward?.items ?? result.record?.rewardSnapshot);
}
