import { Image } from 'expo-image';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { resolveImageUri } from '@/core/media';
import { rgbToHex, useThemeContext, type ColorScheme } from '@/ui/theme';

/**
 * The colours of a layer that covers the background image, so that the bubbles are easy to read.
 */
const BACKGROUND_OVERLAYS: Record<ColorScheme, string> = {
  light: 'rgba(255, 255, 255, 0.1)',
  dark: 'rgba(0, 0, 0, 0.6)',
};

interface ChatBackgroundProps {
  /** The URL of the background image, or the name of its file on this device. */
  background?: string;
  testID?: string;
  children: ReactNode;
}

export function ChatBackground({ background, testID, children }: ChatBackgroundProps) {
  const { colors, colorScheme } = useThemeContext();
  return (
    <View
      testID={testID}
      className="flex-1"
      style={{ backgroundColor: rgbToHex(colors.chatBackground) }}
    >
      {background ? (
        <View style={StyleSheet.absoluteFill} pointerEvents="none">
          <Image
            source={resolveImageUri(background)}
            style={StyleSheet.absoluteFill}
            contentFit="cover"
            cachePolicy="memory-disk"
            priority="high"
            accessibilityLabel=""
          />
          <View
            style={[StyleSheet.absoluteFill, { backgroundColor: BACKGROUND_OVERLAYS[colorScheme] }]}
          />
        </View>
      ) : null}
      {children}
    </View>
  );
}
