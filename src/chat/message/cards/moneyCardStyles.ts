import { StyleSheet } from 'react-native';
import { getTextScale } from '@/ui/theme/textScale';

export const moneyCardStyles = StyleSheet.create({
  // Use `maxWidth`, so that the card can shrink on narrow phones.
  card: {
    width: 220,
    maxWidth: '100%',
    minHeight: 90,
    borderRadius: 24,
    paddingHorizontal: 16,
    paddingTop: 11,
  },
  line: {
    height: StyleSheet.hairlineWidth,
    marginTop: 8,
    backgroundColor: 'rgba(255, 255, 255, 0.2)',
  },
});

/**
 * Returns the max number of text lines on a card. With a large font, the same text needs more
 * lines.
 */
export function getMaxMoneyCardLines(): number {
  const scale = getTextScale();
  return scale > 1 ? Math.ceil(scale) + 1 : 1;
}
