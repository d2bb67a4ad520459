import { GlassView, isLiquidGlassAvailable, type GlassViewProps } from 'expo-glass-effect';
import { View } from 'react-native';
import { rgbToHex } from '../theme/colorFormats';
import { useTheme } from '../theme/useTheme';

interface GlassWrapperProps extends GlassViewProps {
  fallbackBgColor?: string;
}

/**
 * A card with the glass effect of iOS. On devices without this effect, the card has a plain
 * background.
 */
export function GlassWrapper({
  children,
  style,
  fallbackBgColor,
  glassEffectStyle,
  tintColor,
  isInteractive,
  ...view
}: GlassWrapperProps) {
  const { colors } = useTheme();
  if (isLiquidGlassAvailable()) {
    return (
      <GlassView
        {...view}
        glassEffectStyle={glassEffectStyle}
        tintColor={tintColor}
        isInteractive={isInteractive}
        style={style}
      >
        {children}
      </GlassView>
    );
  }
  return (
    <View
      {...view}
      style={[style, { backgroundColor: fallbackBgColor ?? rgbToHex(colors.surface) }]}
    >
      {children}
    </View>
  );
}
