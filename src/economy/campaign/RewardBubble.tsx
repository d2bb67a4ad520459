import type { TFunction } from 'i18next';
import { Image, StyleSheet, Text, View } from 'react-native';
import type { CampaignDayReward } from '@/core/campaigns';
import { MidAutumnChecked, MidAutumnCoin } from '@/ui/icons';
import { MidAutumnBubbleFrame } from './MidAutumnBubbleFrame';
import { getPirraAmount, hasBubbleStyleReward } from './rewards';
import { StretchBubbleBg } from './StretchBubbleBg';

const SMALL_BUBBLE_IMAGES = {
  open: require('../../../assets/economy/campaign/mid-autumn-bubble-small.png') as number,
  claimed:
    require('../../../assets/economy/campaign/mid-autumn-bubble-small-claimed.png') as number,
};
const LARGE_BUBBLE_IMAGES = {
  open: require('../../../assets/economy/campaign/mid-autumn-bubble-large.png') as number,
  claimed:
    require('../../../assets/economy/campaign/mid-autumn-bubble-large-claimed.png') as number,
};

const SMALL_BUBBLE_WIDTH = 51;
/**
 * The distance between the bubbles and the bottom edge of the progress bar. At this distance, the
 * tips of the bubbles touch the bar.
 */
const BUBBLE_BOTTOM_OFFSET = 12;

const styles = StyleSheet.create({
  shadow: { filter: 'drop-shadow(0px 2px 2px #B4781E40)' },
  /** Makes the bubble's content smaller, so that the check mark fits beside the amount. */
  besideCheckMark: { transform: [{ scale: 0.84 }] },
  // Use a fixed size. On phones, a size of 100% would not include the parent's padding.
  image: { position: 'absolute', top: 0, left: 0, width: SMALL_BUBBLE_WIDTH, height: 36 },
});

export const RewardPointsLabel = ({ points }: { points: string }) => (
  <View className="flex-row items-center gap-0.5">
    <MidAutumnCoin />
    <Text
      allowFontScaling={false}
      className="[font-size:13px] [line-height:16px] text-[#8B5F50]"
      style={{ fontFamily: 'Quicksand' }}
    >
      {points}
    </Text>
  </View>
);

interface RewardBubbleProps {
  reward: CampaignDayReward;
  /** The position on the progress bar, in percent of the bar's width. */
  position: number;
  isLarge: boolean;
  /** How far a large reward extends beyond the right end of the progress bar. */
  bubbleRight: number;
  isClaimed: boolean;
  t: TFunction;
}

/** Shows the reward of one day above its position on the progress bar. */
export function RewardBubble({
  reward,
  position,
  isLarge,
  bubbleRight,
  isClaimed,
  t,
}: RewardBubbleProps) {
  const amount = getPirraAmount(reward.items);
  const state = isClaimed ? 'claimed' : 'open';
  const badge = t('消息气泡');

  const points = amount ? (
    <View className="flex-row items-center gap-0.5">
      <RewardPointsLabel points={String(amount)} />
      {isClaimed ? <MidAutumnChecked /> : null}
    </View>
  ) : null;

  if (!isLarge) {
    return (
      <View
        className="absolute h-9 items-center justify-center pb-[7px]"
        style={[
          !isClaimed && styles.shadow,
          {
            left: `${position}%`,
            bottom: BUBBLE_BOTTOM_OFFSET,
            width: SMALL_BUBBLE_WIDTH,
            marginLeft: -SMALL_BUBBLE_WIDTH / 2,
          },
        ]}
      >
        <Image
          source={SMALL_BUBBLE_IMAGES[state]}
          resizeMode="stretch"
          fadeDuration={0}
          style={styles.image}
        />
        <View style={isClaimed && styles.besideCheckMark}>{points}</View>
      </View>
    );
  }
  return (
    <View
      className="absolute h-[58px] min-w-[88px] items-center justify-center px-3 pb-2.5"
      style={[!isClaimed && styles.shadow, { right: -bubbleRight, bottom: BUBBLE_BOTTOM_OFFSET }]}
    >
      <StretchBubbleBg
        source={LARGE_BUBBLE_IMAGES[state]}
        srcW={237}
        srcH={180}
        srcLeft={52}
        srcRight={72}
      />
      {hasBubbleStyleReward(reward.items) && !isClaimed ? (
        <MidAutumnBubbleFrame
          height={24}
          paddingHorizontal={10}
          textClassName="text-black [font-size:11px]"
        >
          {badge}
        </MidAutumnBubbleFrame>
      ) : null}
      {hasBubbleStyleReward(reward.items) && isClaimed ? (
        <Text className="-top-0.5 text-[11px] leading-[14px] text-black/55">{badge}</Text>
      ) : null}
      {points && <View className="mt-0.5">{points}</View>}
    </View>
  );
}
