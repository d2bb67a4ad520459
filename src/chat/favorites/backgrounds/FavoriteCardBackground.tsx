import { StyleSheet, View } from 'react-native';
import type { FavoriteContentKind } from '@/store/favorites';
import { CARD_PATTERNS } from './cardPatterns';
import { CARD_BACKGROUNDS } from './cardBackgrounds';

interface FavoriteCardBackgroundProps {
  kind: FavoriteContentKind;
  variant?: 'list' | 'detail';
}

export function FavoriteCardBackground({ kind, variant = 'list' }: FavoriteCardBackgroundProps) {
  const Pattern = CARD_PATTERNS[kind];
  return (
    <View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      pointerEvents="none"
      style={StyleSheet.absoluteFill}
      className={CARD_BACKGROUNDS[variant]}
    >
      {variant === 'list' ? (
        <View style={StyleSheet.absoluteFill} className="dark:bg-primary/[0.04]" />
      ) : null}
      <Pattern />
    </View>
  );
}
