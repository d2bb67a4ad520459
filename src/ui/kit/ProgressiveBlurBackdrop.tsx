import { StyleSheet, View } from 'react-native';
import { useTheme } from '../theme/useTheme';
import { Blur } from './Blur';

/** A weak blur behind the controls at the top of a screen. */
export function ProgressiveBlurBackdrop({ height }: { height: number }) {
  const { colorScheme } = useTheme();
  return (
    // Android's blur ignores `pointerEvents`, so wrap the blur in a view that lets touches through.
    <View
      aria-hidden
      accessibilityElementsHidden
      importantForAccessibility="no-hide-descendants"
      pointerEvents="none"
      style={{ position: 'absolute', top: 0, left: 0, right: 0, height }}
    >
      <Blur
        tint={colorScheme}
        intensity={5}
        blurReductionFactor={4}
        style={StyleSheet.absoluteFill}
      />
    </View>
  );
}
