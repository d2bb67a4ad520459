import { StyleSheet } from 'react-native';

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
