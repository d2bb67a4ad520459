import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { RnBlurView } from '@/ui/kit';
import { rgbToRgba, useTheme } from '@/ui/theme';

interface SettingsCardProps {
  /** Whether the settings screen shows the chat's background image. */
  hasBackgroundImage: boolean;
  children: ReactNode;
}

/** A card with several settings. Translucent if there is a background image behind the card. */
export function SettingsCard({ hasBackgroundImage, children }: SettingsCardProps) {
  const { surface } = useTheme().colors;
  return (
    <View className="overflow-hidden rounded-3xl">
      <RnBlurView
        intensity={60}
        backgroundColor={rgbToRgba(surface, hasBackgroundImage ? 0.7 : 1)}
        className="web:backdrop-blur-xl"
        style={StyleSheet.absoluteFill}
      />
      {children}
    </View>
  );
}
