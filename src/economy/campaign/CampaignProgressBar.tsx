import { Image } from 'expo-image';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';

const progressBarImage = require('../../../assets/economy/campaign/mid-autumn-track.png') as number;
const filledProgressBarImage =
  require('../../../assets/economy/campaign/mid-autumn-track-filled.png') as number;

export const PROGRESS_BAR_HEIGHT = 10;
const FILL_ANIMATION = { duration: 600, easing: Easing.out(Easing.cubic) };

const styles = StyleSheet.create({
  filledPart: {
    position: 'absolute',
    height: PROGRESS_BAR_HEIGHT,
    borderRadius: PROGRESS_BAR_HEIGHT / 2,
    overflow: 'hidden',
  },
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

/** `progress` is the width of the filled part, in percent. */
export function CampaignProgressBar({ progress }: { progress: number }) {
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
