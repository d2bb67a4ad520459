import { use, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { useComposerBottomPadding } from '../bar/useComposerBottomPadding';
import { PanelHeightContext } from './PanelHeightContext';
import type { ComposerPanels } from './useComposerPanels';

interface PanelBoxProps {
  panels: ComposerPanels;
  children: ReactNode;
}

/** Clips the panel to its current height while the panel opens or closes. */
export function PanelBox({ panels, children }: PanelBoxProps) {
  const bottomPadding = useComposerBottomPadding();
  const { height, paddingCoverage, onContentLayout } = panels;
  const animatedStyle = useAnimatedStyle(() => {
    const coveredPadding = paddingCoverage.value * bottomPadding;
    return { height: height.value + coveredPadding, marginBottom: -coveredPadding };
  });
  return (
    <Animated.View style={[styles.box, animatedStyle]}>
      <View onLayout={onContentLayout} style={styles.content}>
        {children}
      </View>
    </Animated.View>
  );
}

/**
 * Contains the composer and its panel. Some screens move up as a whole when the panel opens. On
 * these screens, the negative margin prevents the composer from moving up twice.
 */
export function ComposerContainer({ children }: { children: ReactNode }) {
  const height = use(PanelHeightContext);
  const animatedStyle = useAnimatedStyle(() => ({ marginBottom: height ? -height.value : 0 }));
  return (
    <Animated.View pointerEvents="box-none" style={[styles.composer, animatedStyle]}>
      {children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  composer: { zIndex: 10 },
  box: { overflow: 'hidden' },
  content: { position: 'absolute', top: 0, left: 0, right: 0 },
});
