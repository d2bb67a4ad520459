import { StyleSheet, View } from 'react-native';
import type { ColorScheme } from '@/ui/theme';

interface CardGlassProps {
  overlay: string;
  tint?: ColorScheme;
}

/** The background of the card and the bar. */
export const CardGlass = ({ overlay }: CardGlassProps) => (
  <View pointerEvents="none" style={[StyleSheet.absoluteFill, { backgroundColor: overlay }]} />
);
