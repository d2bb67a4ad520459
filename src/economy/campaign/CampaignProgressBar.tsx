/*
 * Draws the bar as two images on top of each other: the empty bar at full width, and the filled
 * bar inside a view that cuts it off at `percent`. Only the width of that view is animated.
 */
import { Image } from 'expo-image';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';

const progressBarImage = require('../../../assets/economy/campaign/mid-autumn-track.png') as number;
const filledProgressBarImage =
  require('../../../assets/economy/campaign/mid-autumn-track-filled.png') as number;

export const PROGRESS_BAR_HEIGHT = 10;

/** `percent` is the width of the filled part, from 0 to 100. Changes of the width are animated. */
export function CampaignProgressBar({ percent }: { percent: number }) {
  // The filled image needs the width of the whole bar in points, because a width of 100% would
  // refer to the view that cuts it off and would squeeze the image. If the bar is 300 points wide
  // and `percent` is 50, the view shows the left 150 points of an image of 300.
  const [barWidth, setBarWidth] = useState(0);
  const isMotionReduced = useReducedMotion();
  return (
    <View onLayout={({ nativeEvent }) => setBarWidth(nativeEvent.layout.width)}>
      <Image
        source={progressBarImage}
        accessibilityLabel=""
        contentFit="fill"
        style={{ width: '100%', height: PROGRESS_BAR_HEIGHT }}
      />
      <Animated.View
        style={[
          styles.filledPart,
          {
            width: `${percent}%`,
            transitionProperty: 'width',
            transitionDuration: isMotionReduced ? 0 : 600,
            transitionTimingFunction: 'ease-out',
          },
        ]}
      >
        <Image
          source={filledProgressBarImage}
          accessibilityLabel=""
          contentFit="fill"
          style={{ width: barWidth, height: PROGRESS_BAR_HEIGHT }}
        />
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  filledPart: {
    position: 'absolute',
    height: PROGRESS_BAR_HEIGHT,
    borderRadius: PROGRESS_BAR_HEIGHT / 2,
    overflow: 'hidden',
  },
});
