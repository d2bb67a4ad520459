import { Image } from 'expo-image';
import { StyleSheet, useWindowDimensions, View, type ViewStyle } from 'react-native';
import { getLocalFilePrefix } from '@/core/media';
import { isWeb } from '@/platform/device';
import { useColumnWidth } from '@/ui/kit';

const appIcon = require('../../../assets/images/icon.png') as number;

/**
 * Browsers render a blur in every frame, which is slow for the whole screen. So blur a small copy
 * and enlarge it. Phones blur the image only once.
 */
const SHRINK = isWeb ? 10 : 1;
const BLUR = 70;

/** Shows the role's avatar as a dark, blurred background. */
export function CallBackdrop({ avatar }: { avatar?: string | number }) {
  const width = useColumnWidth() / SHRINK;
  const height = useWindowDimensions().height / SHRINK;
  const source = typeof avatar === 'string' ? getLocalFilePrefix(avatar) : avatar;
  return (
    <View aria-hidden pointerEvents="none" style={styles.frame}>
      <View style={[styles.copy, { width, height }]}>
        <Image
          source={source || appIcon}
          contentFit="fill"
          blurRadius={BLUR / SHRINK}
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
    // Makes the browser render the small copy before it is enlarged.
    willChange: 'transform',
    transform: [{ scale: SHRINK * 1.3 }],
  } as ViewStyle,
  veil: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(0, 0, 0, 0.75)' },
});
