import { StyleSheet, View } from 'react-native';
import type { ColorScheme } from '@/ui/theme';

interface CardGlassProps {
  overlay: string;
  tint?: ColorScheme;
}

/**
 * The background of the card with the role's profile, and of the small bar that remains when the
 * user closes the card.
 */
export const CardGlass = ({ overlay }: CardGlassProps) => (
  <View pointerEvents="none" style={[StyleSheet.absoluteFill, { backgroundColor: overlay }]} />
);
