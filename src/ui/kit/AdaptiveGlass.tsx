import type { BlurTint } from 'expo-blur';
import { GlassView, isLiquidGlassAvailable, type GlassViewProps } from 'expo-glass-effect';
import type { RefObject } from 'react';
import { StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';
import { rgbToHex, rgbToRgba } from '../theme/colorFormats';
import { useThemeContext } from '../theme/ThemeProvider';
import { Blur } from './Blur';
import { supportsAndroidLiveBlur } from './liveBlur';
import { useReduceTransparency } from './useReduceTransparency';

interface AdaptiveGlassProps extends ViewProps {
  glassEffectStyle?: GlassViewProps['glassEffectStyle'];
  tintColor?: string;
  isInteractive?: boolean;
  blurTint?: BlurTint;
  blurIntensity?: number;
  androidBlurReductionFactor?: number;
  androidBlurEnabled?: boolean;
  /**
   * The view behind the panel, which Android blurs. If this is missing, the panel has a plain
   * background.
   */
  blurTarget?: RefObject<View | null>;
  fallbackColor?: string;
  reducedTransparencyColor?: string;
}

const CORNER_STYLES = [
  'borderRadius',
  'borderTopLeftRadius',
  'borderTopRightRadius',
  'borderBottomLeftRadius',
  'borderBottomRightRadius',
  'borderCurve',
] as const satisfies readonly (keyof ViewStyle)[];

/** Returns only those styles that define the panel's corners. */
function getCornerStyles(style: ViewProps['style']): ViewStyle {
  const flatStyle = StyleSheet.flatten(style) ?? {};
  const definedNames = CORNER_STYLES.filter((name) => flatStyle[name] !== undefined);
  return Object.fromEntries(definedNames.map((name) => [name, flatStyle[name]]));
}

/**
 * A bordered panel that looks like glass. It uses iOS's glass material, a live blur on new Android
 * phones, or a translucent colour.
 */
export function AdaptiveGlass({
  glassEffectStyle,
  tintColor,
  isInteractive = false,
  blurTint,
  blurIntensity = 55,
  androidBlurReductionFactor = 4,
  androidBlurEnabled = false,
  blurTarget,
  fallbackColor,
  reducedTransparencyColor,
  style,
  children,
  ...view
}: AdaptiveGlassProps) {
  const { colors, colorScheme } = useThemeContext();
  const reduceTransparency = useReduceTransparency();
  const fill = [styles.fill, getCornerStyles(style)];
  const plainColor = reduceTransparency
    ? (reducedTransparencyColor ?? rgbToHex(colors.surface))
    : (fallbackColor ?? rgbToRgba(colors.surface, 0.86));
  const border = isInteractive ? 'rgba(255, 255, 255, 0.58)' : rgbToRgba(colors.border, 0.85);

  const background = () => {
    if (isLiquidGlassAvailable() && !reduceTransparency) {
      return (
        <GlassView
          style={fill}
          glassEffectStyle={glassEffectStyle}
          tintColor={tintColor}
          isInteractive={isInteractive}
        />
      );
    }
    if (androidBlurEnabled && supportsAndroidLiveBlur && blurTarget) {
      return (
        <Blur
          style={fill}
          tint={blurTint ?? colorScheme}
          intensity={blurIntensity}
          blurReductionFactor={androidBlurReductionFactor}
          blurMethod="dimezisBlurView"
          blurTarget={blurTarget}
        />
      );
    }
    return <View style={[fill, { backgroundColor: plainColor }]} />;
  };

  return (
    <View {...view} style={[styles.panel, { borderColor: border }, style]}>
      <View
        style={StyleSheet.absoluteFill}
        pointerEvents={isInteractive ? 'box-none' : 'none'}
        accessible={false}
        accessibilityElementsHidden
        importantForAccessibility="no-hide-descendants"
      >
        {background()}
      </View>
      {children}
    </View>
  );
}

const BORDER_WIDTH = StyleSheet.hairlineWidth;

const styles = StyleSheet.create({
  panel: { overflow: 'hidden', borderWidth: BORDER_WIDTH },
  // Extend this layer over the panel's border. Otherwise, its corners would be rounder than the
  // panel's corners.
  fill: {
    position: 'absolute',
    top: -BORDER_WIDTH,
    right: -BORDER_WIDTH,
    bottom: -BORDER_WIDTH,
    left: -BORDER_WIDTH,
  },
});
