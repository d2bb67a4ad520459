import { StyleSheet, View } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';
import { Path } from 'react-native-svg';
import { Icon } from '@/ui/icons/Icon';

const STAR = 'M12 0C13 8 16 11 24 12C16 13 13 16 12 24C11 16 8 13 0 12C8 11 11 8 12 0Z';
const HEART = 'M12 22C5 16 1 12 1 7A6 6 0 0 1 12 4A6 6 0 0 1 23 7C23 12 19 16 12 22Z';

const COUNT = 14;

/** Each flies its own way, the same each time. */
const SPARKS = Array.from({ length: COUNT }, (_, at) => {
  const angle = (at / COUNT) * 2 * Math.PI + (at % 3) * 0.2;
  const way = 100 + ((at * 37) % 60);
  const isHeart = at % 3 === 0;
  return {
    isHeart,
    color: isHeart ? '#FF7FA9' : '#FDCC5B',
    size: 14 + ((at * 5) % 11),
    flight: {
      animationName: {
        from: { opacity: 0, transform: [{ translateX: 0 }, { translateY: 0 }, { scale: 0.2 }] },
        '25%': { opacity: 1 },
        '60%': { opacity: 1 },
        to: {
          opacity: 0,
          transform: [
            { translateX: Math.cos(angle) * way },
            { translateY: Math.sin(angle) * way },
            { scale: 1 },
          ],
        },
      },
      animationDuration: 1100,
      animationDelay: 260 + (at % 4) * 50,
      animationTimingFunction: 'ease-out' as const,
      animationFillMode: 'both' as const,
    },
  };
});

/** Stars and hearts that fly up once around what a packet held. */
export function Sparks() {
  if (useReducedMotion()) return null;
  return (
    <View aria-hidden pointerEvents="none" style={styles.middle}>
      {SPARKS.map(({ isHeart, color, size, flight }, at) => (
        <Animated.View key={at} style={[styles.spark, flight]}>
          <Icon width={size} view={[24, 24]}>
            <Path d={isHeart ? HEART : STAR} fill={color} />
          </Icon>
        </Animated.View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  middle: { position: 'absolute', top: 240, left: '50%' },
  spark: { position: 'absolute' },
});
