import { useTranslation } from 'react-i18next';
import { Text, View, type ViewStyle } from 'react-native';
import type { CampaignDayReward } from '@/core/campaigns';
import { PROGRESS_BAR_HEIGHT } from './CampaignProgressBar';
import { RewardBubble } from './RewardBubble';
import { hasBubbleStyleReward } from './rewards';

/** How far a large reward extends beyond the right end of the progress bar. */
const REWARD_WIDTH_BEYOND_PROGRESS_BAR = 23;
const DOT_SIZE = 14;
const DAY_LABEL_WIDTH = 80;
/** The distance between the top of the progress bar and the labels below the bar. */
const DAY_LABEL_TOP = 15;
const DAY_LABELS = ['第一天', '第二天', '第三天'];

/**
 * Centres a view at a position on the progress bar. `position` is in percent of the bar's width,
 * and `width` is the width of the view in points.
 */
const getCentredStyle = (position: number, width: number): ViewStyle => ({
  left: `${position}%`,
  marginLeft: -width / 2,
  width,
});

interface CampaignDayMarkerProps {
  reward: CampaignDayReward;
  /** The position on the progress bar, in percent of the bar's width. */
  position: number;
  isClaimed: boolean;
}

/** Shows one day on the progress bar: a dot, the label of the day below and the reward above. */
export function CampaignDayMarker({ reward, position, isClaimed }: CampaignDayMarkerProps) {
  const { t } = useTranslation();
  return (
    <View pointerEvents="none" className="absolute inset-0">
      <View
        className="absolute rounded-full border-[3px] border-white"
        style={{
          ...getCentredStyle(position, DOT_SIZE),
          top: (PROGRESS_BAR_HEIGHT - DOT_SIZE) / 2,
          height: DOT_SIZE,
          backgroundColor: isClaimed ? '#FFA53A' : '#F0D3A4',
        }}
      />
      <View
        className="absolute items-center"
        style={{ ...getCentredStyle(position, DAY_LABEL_WIDTH), top: DAY_LABEL_TOP }}
      >
        <Text
          numberOfLines={1}
          allowFontScaling={false}
          className="[font-size:10px] [line-height:13px] text-[#928061]"
        >
          {t(DAY_LABELS[reward.day - 1] ?? String(reward.day))}
        </Text>
      </View>
      <RewardBubble
        reward={reward}
        position={position}
        isLarge={hasBubbleStyleReward(reward.items)}
        bubbleRight={REWARD_WIDTH_BEYOND_PROGRESS_BAR}
        isClaimed={isClaimed}
        t={t}
      />
    </View>
  );
}
