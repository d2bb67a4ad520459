import { use, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { PanelHeight } from './PanelHeight';
import type { Panels } from './usePanels';

interface PanelBoxProps {
  panels: Panels;
  /** Under the composer. The stickers go over it, down to the edge of the screen. */
  bottomSpace: number;
  children: ReactNode;
}

/** Shows as much of the panel as has risen so far. */
export function PanelBox({ panels, bottomSpace, children }: PanelBoxProps) {
  const { height, reach, measure } = panels;
  const shape = useAnimatedStyle(() => {
    const covered = reach.value * bottomSpace;
    return { height: height.value + covered, marginBottom: -covered };
  });
  return (
    <Animated.View style={[styles.box, shape]}>
      <View onLayout={measure} style={styles.content}>
        {children}
      </View>
    </Animated.View>
  );
}

/** Around a composer with its panel. In a chat that rises by the panel, that takes up no room. */
export function AbovePanel({ children }: { children: ReactNode }) {
  const height = use(PanelHeight);
  const overhang = useAnimatedStyle(() => ({ marginBottom: height ? -height.value : 0 }));
  return (
    <Animated.View pointerEvents="box-none" style={[styles.above, overhang]}>
      {children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  above: { zIndex: 10 },
  box: { overflow: 'hidden' },
  content: { position: 'absolute', top: 0, left: 0, right: 0 },
});
