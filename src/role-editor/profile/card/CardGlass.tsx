import { StyleSheet, View } from 'react-native';
import type { ColorScheme } from '@/ui/theme';

interface CardGlassProps {
  overlay: string;
  tint?: ColorScheme;
}

/** The background of the profile's card, and of the bar that replaces the card. */
export const CardGlass = ({ overlay }: CardGlassProps) => (
  <View pointerEvents="none" style={[StyleSheet.absoluteFill, { backgroundColor: overlay }]} />
);
