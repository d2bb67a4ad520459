import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { RnBlurView } from '@/ui/kit';
import { rgbToRgba, useTheme } from '@/ui/theme';

interface RowCardProps {
  /** The page shows the chat's background. */
  isOverPicture: boolean;
  children: ReactNode;
}

/** A card of rows. A picture behind it shines through a little. */
export function RowCard({ isOverPicture, children }: RowCardProps) {
  const { surface } = useTheme().colors;
  return (
    <View className="overflow-hidden rounded-3xl">
      <RnBlurView
        intensity={60}
        backgroundColor={rgbToRgba(surface, isOverPicture ? 0.7 : 1)}
        className="web:backdrop-blur-xl"
        style={StyleSheet.absoluteFill}
      />
      {children}
    </View>
  );
}
