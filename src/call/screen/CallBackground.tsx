import { Image } from 'expo-image';
import { StyleSheet, useWindowDimensions, View, type ViewStyle } from 'react-native';
import { resolveImageUri } from '@/core/media';
import { isWeb } from '@/platform/device';
import { useAppWidth } from '@/ui/kit';

const appIcon = require('../../../assets/images/icon.png') as number;

/**
 * The factor by which the image is reduced before the blur, and enlarged afterwards. Browsers
 * render the blur in every frame, which is slow for large images. Phones blur the image only once.
 */
const BLUR_DOWNSCALE_FACTOR = isWeb ? 10 : 1;
const BLUR_RADIUS = 70;

/** Shows the role's avatar as a dark, blurred background. */
export function CallBackground({ avatar }: { avatar?: string | number }) {
  const width = useAppWidth() / BLUR_DOWNSCALE_FACTOR;
  const height = useWindowDimensions().height / BLUR_DOWNSCALE_FACTOR;
  const source = typeof avatar === 'string' ? resolveImageUri(avatar) : avatar;
  return (
    <View aria-hidden pointerEvents="none" style={styles.frame}>
      <View style={[styles.copy, { width, height }]}>
        <Image
          source={source || appIcon}
          contentFit="fill"
          blurRadius={BLUR_RADIUS / BLUR_DOWNSCALE_FACTOR}
          style={StyleSheet.absoluteFill}
          accessibilityLabel=""
        />
      </View>
      <View style={styles.veil} />
    </View>
  );
}

const styles = StyleSheet.create({
  frame: {
    ...StyleSheet.absoluteFill,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
  },
  copy: {
    // `willChange` makes browsers blur the small image before they enlarge it. Blurring the large
    // image would be slow.
    willChange: 'transform',
    transform: [{ scale: BLUR_DOWNSCALE_FACTOR * 1.3 }],
  } as ViewStyle,
  veil: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(0, 0, 0, 0.75)' },
});
