import { Image } from 'expo-image';
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View, type ViewStyle } from 'react-native';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import type { CampaignDayReward } from '@/core/campaigns';
import { midAutumnProgressPercent } from './midAutumnProgressPercent';
import type { CampaignCardContent } from './getCampaignCardContent';
import { RewardBubble } from './RewardBubble';
import { hasChatBubbleReward } from './rewards';

const progressBarImage = require('../../../assets/economy/campaign/mid-autumn-track.png') as number;
const filledProgressBarImage =
  require('../../../assets/economy/campaign/mid-autumn-track-filled.png') as number;

const FILL_ANIMATION = { duration: 600, easing: Easing.out(Easing.cubic) };
/** How far a large bubble extends beyond the right end of the progress bar. */
const LARGE_BUBBLE_OVERHANG = 23;
const PROGRESS_BAR_HEIGHT = 10;
const DOT_SIZE = 14;
const DAY_LABEL_WIDTH = 80;
/** The distance between the top of the progress bar and the labels below the bar. */
const DAY_LABEL_TOP = 15;
const DAY_LABELS = ['第一天', '第二天', '第三天'];

const styles = StyleSheet.create({
  filledPart: {
    position: 'absolute',
    height: PROGRESS_BAR_HEIGHT,
    borderRadius: PROGRESS_BAR_HEIGHT / 2,
    overflow: 'hidden',
  },
});

/**
 * Centres a view of this width at a position on the progress bar, in percent of the bar's width.
 */
const getCentredStyle = (position: number, width: number): ViewStyle => ({
  left: `${position}%`,
  marginLeft: -width / 2,
  width,
});

/**
 * Animates the width of the filled part of the progress bar. The first width is applied without an
 * animation.
 */
function useFillAnimation(progress: number) {
  const [trackWidth, setTrackWidth] = useState(0);
  const fillWidth = useSharedValue(0);
  const hasInitialWidth = useRef(false);

  useEffect(() => {
    if (!trackWidth) return;
    const width = (trackWidth * progress) / 100;
    fillWidth.set(hasInitialWidth.current ? withTiming(width, FILL_ANIMATION) : width);
    hasInitialWidth.current = true;
  }, [fillWidth, trackWidth, progress]);

  const style = useAnimatedStyle(() => ({ width: fillWidth.get() }));
  return { trackWidth, setTrackWidth, style };
}

interface CampaignDayMarkerProps {
  reward: CampaignDayReward;
  /** The position on the progress bar, in percent of the bar's width. */
  position: number;
  isClaimed: boolean;
}

/** Shows one day on the progress bar: a dot, the label of the day below and the reward above. */
function CampaignDayMarker({ reward, position, isClaimed }: CampaignDayMarkerProps) {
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
        isLarge={hasChatBubbleReward(reward.items)}
        bubbleRight={LARGE_BUBBLE_OVERHANG}
        isClaimed={isClaimed}
        t={t}
      />
    </View>
  );
}

/**
 * Shows the progress bar of the campaign. `progress` is the width of its filled part, in percent.
 */
function CampaignProgressBar({ progress }: { progress: number }) {
  const { trackWidth, setTrackWidth, style } = useFillAnimation(progress);
  return (
    <View onLayout={({ nativeEvent }) => setTrackWidth(nativeEvent.layout.width)}>
      <Image
        source={progressBarImage}
        accessibilityLabel=""
        contentFit="fill"
        style={{ width: '100%', height: PROGRESS_BAR_HEIGHT }}
      />
      {progress > 0 ? (
        <Animated.View style={[styles.filledPart, style]}>
          <Image
            source={filledProgressBarImage}
            accessibilityLabel=""
            contentFit="fill"
            style={{ width: trackWidth, height: PROGRESS_BAR_HEIGHT }}
          />
        </Animated.View>
      ) : null}
    </View>
  );
}

/** Shows the days of a campaign with their rewards, and the user's progress. */
export function CampaignProgress({ state }: { state: CampaignCardContent }) {
  const { rewards, total, progress, isClaimed } = state;
  return (
    <View className="absolute inset-x-[37px] top-[84px] h-2.5">
      <CampaignProgressBar progress={progress} />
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
