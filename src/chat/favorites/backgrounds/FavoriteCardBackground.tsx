import { StyleSheet, View } from 'react-native';
import type { FavoriteKind } from '@/store/favorites';
import { CARD_PATTERNS } from './cardPatterns';
import { PAPER } from './paper';

interface FavoriteCardBackgroundProps {
  kind: FavoriteKind;
  variant?: 'list' | 'detail';
}

/** The background of a favorite's card. Its pattern depends on the kind of the favorite. */
export function FavoriteCardBackground({ kind, variant = 'list' }: FavoriteCardBackgroundProps) {
  const Pattern = CARD_PATTERNS[kind];
  return (
    <View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      pointerEvents="none"
      style={StyleSheet.absoluteFill}
      className={PAPER[variant]}
    >
      {variant === 'list' ? (
        <View style={StyleSheet.absoluteFill} className="dark:bg-primary/[0.04]" />
      ) : null}
      <Pattern />
    </View>
  );
}
