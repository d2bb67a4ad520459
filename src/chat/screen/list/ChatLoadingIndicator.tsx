import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import Animated, {
  FadeIn,
  useReducedMotion,
  type CSSAnimationKeyframes,
} from 'react-native-reanimated';
import Svg, { Circle, Path } from 'react-native-svg';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { Contact } from '@/model';
import { Avatar } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';

/**
 * The delay before the loading indicator is shown, in milliseconds. Messages from the device load
 * faster, so without a delay the indicator would only flash.
 */
const APPEARANCE_DELAY_MS = 400;
const SPIN_ANIMATION: CSSAnimationKeyframes = {
  from: { transform: [{ rotate: '0deg' }] },
  to: { transform: [{ rotate: '360deg' }] },
};

/** The width and height of the ring, in points. Must match the `viewBox` of the `Svg` below. */
const RING_SIZE = 84;
const AVATAR_SIZE = 68;

/** The role's avatar in a spinning ring, shown while the chat loads. */
export function ChatLoadingIndicator({ contact }: { contact: Contact }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const isMotionReduced = useReducedMotion();
  const [isVisible, setIsVisible] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsVisible(true), APPEARANCE_DELAY_MS);
    return () => clearTimeout(timer);
  }, []);

  if (!isVisible) return null;
  return (
    <Animated.View
      entering={FadeIn}
      accessible
      role="progressbar"
      aria-label={t('加载中...')}
      style={styles.ring}
    >
      <Animated.View
        style={[
          StyleSheet.absoluteFill,
          !isMotionReduced && {
            animationName: SPIN_ANIMATION,
            animationDuration: 900,
            animationTimingFunction: 'linear',
            animationIterationCount: 'infinite',
          },
        ]}
      >
        <Svg width={RING_SIZE} height={RING_SIZE} viewBox="0 0 84 84" fill="none" strokeWidth={2.5}>
          <Circle cx={42} cy={42} r={40} stroke={rgbToHex(colors.textMuted)} strokeOpacity={0.18} />
          {/* The arc that moves along the ring: a quarter of the circle. */}
          <Path
            d="M42 2a40 40 0 0 1 40 40"
            stroke={rgbToHex(colors.primary)}
            strokeLinecap="round"
          />
        </Svg>
      </Animated.View>
      <Avatar uri={contact.avatar} name={contact.name} size={AVATAR_SIZE} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  ring: { width: RING_SIZE, height: RING_SIZE, alignItems: 'center', justifyContent: 'center' },
});
