/*
 * Opens the cart when pressed. It reads the cart from the shared atom, so it renders again when
 * the cart changes, and gives the total quantity to both the badge and the label for screen
 * readers.
 */
import { useTranslation } from 'react-i18next';
import { TouchableOpacity } from 'react-native';
import { giftCartAtom, useAtomValue } from '@/core/state';
import { getTotalCartQuantity } from '../cart/addGiftToCart';
import { CartBadge } from './CartBadge';
import { CartImage } from './CartImage';

export function CartButton({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  const count = getTotalCartQuantity(useAtomValue(giftCartAtom));
  // The label leaves out a count of 0 and has no space at its end then. With 3 gifts, the number 3
  // follows the name.
  return (
    <TouchableOpacity
      accessibilityRole="button"
      accessibilityLabel={[t('购物车'), count || ''].join(' ').trim()}
      activeOpacity={0.8}
      className="absolute bottom-[54px] right-7 h-20 w-20 justify-center"
      onPress={onPress}
    >
      <CartImage />
      <CartBadge count={count} />
    </TouchableOpacity>
  );
}
