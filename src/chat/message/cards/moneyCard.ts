import { StyleSheet } from 'react-native';
import { getTextScale } from '@/ui/theme/textScale';

/** Transfers and red packets are cards of one shape. */
export const moneyCard = StyleSheet.create({
  // Narrow phones take some of its width first.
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

/** A card says as much to those who need larger letters, of which fewer fill a line. */
export function getCardLines(): number {
  const scale = getTextScale();
  return scale > 1 ? Math.ceil(scale) + 1 : 1;
}
