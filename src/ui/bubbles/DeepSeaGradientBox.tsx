import { LinearGradient } from 'expo-linear-gradient';
import { useIsFocused } from 'expo-router';
import { useEffect, useState } from 'react';
import { StyleSheet, useWindowDimensions } from 'react-native';
import Animated, {
  measure,
  useAnimatedRef,
  useAnimatedStyle,
  useFrameCallback,
  useSharedValue,
} from 'react-native-reanimated';
import { DEEP_SEA_COLORS, type DeepSeaGradientBoxProps } from './bubbleFrameProps';

/**
 * The gradient is rendered smaller by this factor, and then scaled up. iOS stores gradients as
 * bitmaps, and a small bitmap needs less memory but looks the same.
 */
const BITMAP_SCALE = 16;

/**
 * A box that shows its part of a window-sized gradient, which stays in place when the box moves. Each
 * box measures its position in every frame, because not only scrolling but also animations move it.
 * Lists render only the boxes near the screen.
 */
export function DeepSeaGradientBox({ style, children }: DeepSeaGradientBoxProps) {
  const { width, height } = useWindowDimensions();
  const isFocused = useIsFocused();
  // Before the first layout, `measure` fails and logs a warning.
  const [isLaidOut, setIsLaidOut] = useState(false);
  const box = useAnimatedRef<Animated.View>();
  const x = useSharedValue(0);
  const y = useSharedValue(0);
  const positionTracker = useFrameCallback(() => {
    const place = measure(box);
    if (!place) return;
    x.set(place.pageX);
    y.set(place.pageY);
  }, false);
  const windowPositionStyle = useAnimatedStyle(() => ({
    transform: [{ translateX: -x.get() }, { translateY: -y.get() }],
  }));

  useEffect(() => {
    positionTracker.setActive(isFocused && isLaidOut);
    return () => positionTracker.setActive(false);
  }, [positionTracker, isFocused, isLaidOut]);

  return (
    <Animated.View ref={box} style={[styles.box, style]} onLayout={() => setIsLaidOut(true)}>
      <Animated.View
        pointerEvents="none"
        style={[styles.window, { width, height }, windowPositionStyle]}
      >
        <LinearGradient
          colors={DEEP_SEA_COLORS}
          start={{ x: 0, y: 0 }}
          end={{ x: 1, y: 1 }}
          style={[
            styles.gradient,
            { width: Math.ceil(width / BITMAP_SCALE), height: Math.ceil(height / BITMAP_SCALE) },
          ]}
        />
      </Animated.View>
      {children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  box: { overflow: 'hidden' },
  window: { position: 'absolute', left: 0, top: 0 },
  gradient: { transform: [{ scale: BITMAP_SCALE }], transformOrigin: 'top left' },
});
