/*
 * Draws the progress bar of a campaign with a dot, a label and a reward for each day.
 * `useFillAnimation` controls the filled part: the track reports its width on layout, an effect
 * turns that width and the progress into points, and a shared value hands the result to the
 * animated style. The filled image is as wide as the whole track, and the animated view around it
 * cuts it off.
 */
import { Image } from 'expo-image';
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { midAutumnProgressPercent } from './midAutumnProgressPercent';
import type { getCampaignState } from './getCampaignState';
import { RewardBubble } from './RewardBubble';
import { hasBubbleReward } from './rewards';

const trackImage = require('../../../assets/economy/campaign/mid-autumn-track.png') as number;
const filledTrackImage =
  require('../../../assets/economy/campaign/mid-autumn-track-filled.png') as number;

const FILL_ANIMATION = { duration: 600, easing: Easing.out(Easing.cubic) };
const LARGE_BUBBLE_OVERHANG = 23;
/**
 * Translation keys, looked up with `reward.day - 1`, so day 1 takes the first. A day after the
 * third has no entry and shows its number instead.
 */
const DAY_LABELS = ['第一天', '第二天', '第三天'];

/**
 * Animates the width of the filled part of the track. The first width is applied without an
 * animation.
 */
function useFillAnimation(progress: number) {
  const [trackWidth, setTrackWidth] = useState(0);
  const fillWidth = useSharedValue(0);
  const hasInitialWidth = useRef(false);

  useEffect(() => {
    // The width is 0 until the first layout. Without this return, the fill would count 0 as its
    // first width and then visibly grow to the real one.
    if (!trackWidth) return;
    // On a track of 300 points, a progress of 50 gives a fill of 150 points. As the result is in
    // points, it must be computed again whenever the width of the track changes.
    const width = (trackWidth * progress) / 100;
    fillWidth.set(hasInitialWidth.current ? withTiming(width, FILL_ANIMATION) : width);
    hasInitialWidth.current = true;
  }, [fillWidth, trackWidth, progress]);

  const style = useAnimatedStyle(() => ({ width: fillWidth.get() }));
  return { trackWidth, setTrackWidth, style };
}

/** Shows the days of a campaign with their rewards, and the user's progress. */
export function CampaignTrack({ state }: { state: ReturnType<typeof getCampaignState> }) {
  const { t } = useTranslation();
  const { rewards, total, progress, isClaimed } = state;
  // Runs even while the progress is 0 and the filled part is not rendered. The first width is then
  // recorded as 0, so the first progress after that is animated.
  const { trackWidth, setTrackWidth, style } = useFillAnimation(progress);

  return (
    <View
      className="absolute inset-x-[37px] top-[84px] h-2.5"
      onLayout={({ nativeEvent }) => setTrackWidth(nativeEvent.layout.width)}
    >
      <Image
        source={trackImage}
        accessibilityLabel=""
        contentFit="fill"
        style={{ width: '100%', height: 10 }}
      />
      {progress > 0 ? (
        <Animated.View
          style={[{ position: 'absolute', height: 10, borderRadius: 5, overflow: 'hidden' }, style]}
        >
          <Image
            source={filledTrackImage}
            accessibilityLabel=""
            contentFit="fill"
            style={{ width: trackWidth, height: 10 }}
          />
        </Animated.View>
      ) : null}
      {rewards.map((reward) => {
        // In percent of the track's width. `left` places the left edge of a view, so the dot and
        // the label also have negative margins that move them back over this point.
        const position = midAutumnProgressPercent(reward.day, total);
        const isRewardClaimed = isClaimed(reward);
        return (
          <View key={reward.day} pointerEvents="none" className="absolute inset-0">
            <View
              className="absolute -top-0.5 h-3.5 w-3.5 rounded-full border-[3px] border-white"
              style={{
                left: `${position}%`,
                marginLeft: -7,
                backgroundColor: isRewardClaimed ? '#FFA53A' : '#F0D3A4',
              }}
            />
            <View
              className="absolute top-[15px] w-20 items-center"
              style={{ left: `${position}%`, marginLeft: -40 }}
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
              isLarge={hasBubbleReward(reward.items)}
              bubbleRight={LARGE_BUBBLE_OVERHANG}
              isClaimed={isRewardClaimed}
              t={t}
            />
          </View>
        );
      })}
    </View>
  );
}
