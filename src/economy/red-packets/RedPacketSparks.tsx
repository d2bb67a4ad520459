import { StyleSheet, View } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';
import { Path } from 'react-native-svg';
import { Icon } from '@/ui/icons/Icon';

const STAR_PATH = 'M12 0C13 8 16 11 24 12C16 13 13 16 12 24C11 16 8 13 0 12C8 11 11 8 12 0Z';
const HEART_PATH = 'M12 22C5 16 1 12 1 7A6 6 0 0 1 12 4A6 6 0 0 1 23 7C23 12 19 16 12 22Z';

const SPARK_COUNT = 14;

/**
 * The sparks, each with its own path. The paths are not random, so the animation always looks the
 * same.
 */
const SPARKS = Array.from({ length: SPARK_COUNT }, (_, index) => {
  const flightAngle = (index / SPARK_COUNT) * 2 * Math.PI + (index % 3) * 0.2;
  const distance = 100 + ((index * 37) % 60);
  const isHeart = index % 3 === 0;
  return {
    isHeart,
    color: isHeart ? '#FF7FA9' : '#FDCC5B',
    size: 14 + ((index * 5) % 11),
    animation: {
      animationName: {
        from: { opacity: 0, transform: [{ translateX: 0 }, { translateY: 0 }, { scale: 0.2 }] },
        '25%': { opacity: 1 },
        '60%': { opacity: 1 },
        to: {
          opacity: 0,
          transform: [
            { translateX: Math.cos(flightAngle) * distance },
            { translateY: Math.sin(flightAngle) * distance },
            { scale: 1 },
          ],
        },
      },
      animationDuration: 1100,
      animationDelay: 260 + (index % 4) * 50,
      animationTimingFunction: 'ease-out' as const,
      animationFillMode: 'both' as const,
    },
  };
});

/**
 * Shows stars and hearts that fly out of the red packet (a gift of money) after it has been opened.
 */
export function RedPacketSparks() {
  if (useReducedMotion()) return null;
  return (
    <View aria-hidden pointerEvents="none" style={styles.center}>
      {SPARKS.map(({ isHeart, color, size, animation }, index) => (
        <Animated.View key={index} style={[styles.spark, animation]}>
          <Icon width={size} view={[24, 24]}>
            <Path d={isHeart ? HEART_PATH : STAR_PATH} fill={color} />
          </Icon>
        </Animated.View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  center: { position: 'absolute', top: 240, left: '50%' },
  spark: { position: 'absolute' },
});
