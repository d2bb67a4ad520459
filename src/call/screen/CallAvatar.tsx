import { StyleSheet, Text, View } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';
import { Avatar } from '@/ui/kit';

interface CallAvatarProps {
  avatar?: string | number;
  title: string;
  /** The status of the call until it is connected. */
  status?: string;
  isRinging: boolean;
}

/**
 * Two pulsing circles behind the avatar. `reach` is how far a circle extends beyond the ring around
 * the avatar, in points. `delay` is the time until its animation starts, in milliseconds.
 */
const PULSING_CIRCLES = [
  { reach: 26, delay: 200 },
  { reach: 13, delay: 0 },
];

function PulsingCircles({ isRinging }: { isRinging: boolean }) {
  const isMotionReduced = useReducedMotion();
  return PULSING_CIRCLES.map(({ reach, delay }) => (
    <Animated.View
      key={reach}
      style={[
        styles.halo,
        { inset: -reach, opacity: isRinging ? 0.05 : 0 },
        !isMotionReduced && {
          animationName: { '50%': { transform: [{ scale: 1.08 }] } },
          animationDuration: 1600,
          animationDelay: delay,
          animationIterationCount: 'infinite',
          animationTimingFunction: 'ease-in-out',
          animationPlayState: isRinging ? 'running' : 'paused',
          transitionProperty: 'opacity',
          transitionDuration: 200,
        },
      ]}
    />
  ));
}

export const CallAvatar = ({ avatar, title, status, isRinging }: CallAvatarProps) => (
  <View className="items-center px-8">
    <View style={styles.ring}>
      <PulsingCircles isRinging={isRinging} />
      <Avatar uri={avatar} size={120} name={title} />
    </View>
    <Text
      role="heading"
      numberOfLines={2}
      className="mt-7 text-center text-[24px] font-bold leading-[30px] text-white"
    >
      {title}
    </Text>
    <Text
      aria-live="polite"
      className="mt-1.5 min-h-5 text-center text-[15px] leading-5 text-white/70"
    >
      {status}
    </Text>
  </View>
);

const styles = StyleSheet.create({
  ring: {
    width: 130,
    height: 130,
    borderRadius: 65,
    borderWidth: 1,
    borderColor: 'rgba(255, 255, 255, 0.35)',
    alignItems: 'center',
    justifyContent: 'center',
  },
  halo: { position: 'absolute', borderRadius: 100, backgroundColor: '#ffffff' },
});
