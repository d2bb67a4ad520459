import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import type { Panels } from './usePanels';

interface PanelBoxProps {
  panels: Panels;
  /** Under the composer. The stickers go over it, down to the edge of the screen. */
  bottomSpace: number;
  children: ReactNode;
}

/** Shows as much of the panel as has risen so far, and is not under the keyboard. */
export function PanelBox({ panels, bottomSpace, children }: PanelBoxProps) {
  const { height, keyboard, reach, measure } = panels;
  const shape = useAnimatedStyle(() => {
    const covered = reach.value * bottomSpace;
    const seen = Math.max(0, height.value + keyboard.value);
    return { height: seen + covered, marginBottom: -covered };
  });
  return (
    <Animated.View style={[styles.box, shape]}>
      <View onLayout={measure} style={styles.content}>
        {children}
      </View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  box: { overflow: 'hidden' },
  content: { position: 'absolute', top: 0, left: 0, right: 0 },
});
