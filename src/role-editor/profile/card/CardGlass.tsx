import { StyleSheet, View } from 'react-native';
import type { ColorScheme } from '@/ui/theme';

interface CardGlassProps {
  overlay: string;
  tint?: ColorScheme;
}

/** What card and bar have behind their content. */
export const CardGlass = ({ overlay }: CardGlassProps) => (
  <View pointerEvents="none" style={[StyleSheet.absoluteFill, { backgroundColor: overlay }]} />
);
