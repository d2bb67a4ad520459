import type { CampaignDayReward, LimitedCheckinCampaign } from '@/core/campaigns';
import { midAutumnProgressPercent } from './midAutumnProgressPercent';

export type CampaignCardContent = ReturnType<typeof getCampaignCardContent>;

/** The texts in the result are translation keys. */
export function getCampaignCardContent(campaign: LimitedCheckinCampaign) {
  const rewards = [...(campaign.rewards ?? [])].sort((a, b) => a.day - b.day);
  const total = Math.max(1, campaign.totalRewardDays ?? rewards.at(-1)?.day ?? 1);
  const completed = Math.min(total, Math.max(0, campaign.completedDays ?? 0));
  const { participationStatus: status, checkedInToday } = campaign;
  const isDone = status === 'COMPLETED' || completed >= total;
  const isOpen = status !== 'NOT_STARTED' && status !== 'ENDED' && !isDone;
  const canCheckIn = campaign.canCheckin && !checkedInToday;

  const getButtonText = () => {
    if (status === 'NOT_STARTED') return '活动未开始';
    if (status === 'ENDED') return '活动已结束';
    if (isDone) return '活动已经完成';
    return canCheckIn ? '打卡' : '今日已打卡';
  };

  return {
    rewards,
    total,
    progressPercent: midAutumnProgressPercent(completed, total),
    isDimmed: checkedInToday || isDone,
    isDisabled: !canCheckIn || !isOpen,
    buttonText: getButtonText(),
    isClaimed: ({ claimed, day }: CampaignDayReward) =>
      claimed || (campaign.checkinMode === 'accumulative' && day <= completed),
  };
}
