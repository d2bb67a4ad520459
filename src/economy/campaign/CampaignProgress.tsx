/*
 * Lays the markers of the days over the progress bar. The filled part and the markers are both
 * placed in percent of the same width, as the bar fills the surrounding view. The markers come
 * after the bar, so they are drawn on top.
 */
import { View } from 'react-native';
import { CampaignDayMarker } from './CampaignDayMarker';
import { CampaignProgressBar } from './CampaignProgressBar';
import type { CampaignCardContent } from './getCampaignCardContent';
import { midAutumnProgressPercent } from './midAutumnProgressPercent';

export function CampaignProgress({ content }: { content: CampaignCardContent }) {
  const { rewards, total, progressPercent, isClaimed } = content;
  return (
    <View className="absolute inset-x-[37px] top-[84px] h-2.5">
      <CampaignProgressBar percent={progressPercent} />
      {rewards.map((reward) => (
        <CampaignDayMarker
          key={reward.day}
          reward={reward}
          position={midAutumnProgressPercent(reward.day, total)}
          isClaimed={isClaimed(reward)}
        />
      ))}
    </View>
  );
}
