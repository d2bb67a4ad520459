import { Image } from 'expo-image';
import { StyleSheet, View } from 'react-native';
import { resolveImageUri } from '@/core/media';
import { rgbToRgba, useTheme } from '@/ui/theme';

/** The chat's background image, faded so that the settings are easy to read. */
export function SettingsBackgroundImage({ background }: { background: string }) {
  const { chatBackground } = useTheme().colors;
  return (
    <View pointerEvents="none" style={StyleSheet.absoluteFill}>
      <Image
        source={resolveImageUri(background)}
        contentFit="cover"
        accessibilityLabel=""
        style={StyleSheet.absoluteFill}
      />
      <View
        style={[StyleSheet.absoluteFill, { backgroundColor: rgbToRgba(chatBackground, 0.8) }]}
      />
    </View>
  );
}
