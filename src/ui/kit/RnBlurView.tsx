import type { BlurViewProps } from 'expo-blur';
import { View } from 'react-native';
import { isIos } from '@/core/app';
import { rgbToHex } from '../theme/colorFormats';
import { useTheme } from '../theme/useTheme';
import { Blur } from './Blur';

interface RnBlurViewProps extends BlurViewProps {
  backgroundColor?: string;
  transparentAtAndroid?: boolean;
}

/** A blurred surface on iOS. On other platforms, a plain surface of the same colour. */
export function RnBlurView({
  backgroundColor,
  transparentAtAndroid,
  style,
  intensity,
  tint,
  ...view
}: RnBlurViewProps) {
  const { colors, colorScheme } = useTheme();
  const background = backgroundColor ?? rgbToHex(colors.surface);
  if (isIos && intensity !== 0) {
    return (
      <Blur
        {...view}
        intensity={intensity}
        tint={tint ?? colorScheme}
        style={[{ backgroundColor: background }, style]}
      />
    );
  }
  const plainStyle = { backgroundColor: transparentAtAndroid ? 'transparent' : background };
  return <View {...view} style={[plainStyle, style]} />;
}
