import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import Animated, {
  useAnimatedStyle,
  useSharedValue,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { AdaptiveGlass } from '@/ui/kit';

interface GlassHeaderButtonProps {
  accessibilityLabel: string;
  /** The background colour on devices without glass effects. */
  surfaceColor?: string;
  onPress: () => void;
  children: ReactNode;
}

const SPRING = { damping: 15, stiffness: 300 };

/** A round glass button that grows while it is pressed. */
export function GlassHeaderButton({
  accessibilityLabel,
  surfaceColor,
  onPress,
  children,
}: GlassHeaderButtonProps) {
  const scale = useSharedValue(1);
  const scaleStyle = useAnimatedStyle(() => ({ transform: [{ scale: scale.value }] }));
  return (
    <Animated.View style={scaleStyle}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={accessibilityLabel}
        hitSlop={8}
        onPressIn={() => scale.set(withTiming(1.08, { duration: 100 }))}
        onPressOut={() => scale.set(withSpring(1, SPRING))}
        onPress={onPress}
      >
        <AdaptiveGlass isInteractive fallbackColor={surfaceColor} style={glassButtonStyles.shape}>
          {/* Without this view, browsers paint the icon behind the glass. */}
          <View>{children}</View>
        </AdaptiveGlass>
      </Pressable>
    </Animated.View>
  );
}

/** The shape of all round glass controls in headers. */
export const glassButtonStyles = StyleSheet.create({
  shape: {
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
