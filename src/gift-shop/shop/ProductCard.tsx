/*
 * Draws one gift of the shop's grid: image, name, sales text and price, with a button that adds
 * the gift to the cart. It keeps no state and leaves both actions to the parent.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { useTranslation } from 'react-i18next';
import { Text, TouchableOpacity, View } from 'react-native';
import { GiftAddIcon } from '@/ui/icons';
import { ThemedText } from '@/ui/kit';
import { FittedText } from '@/ui/kit/FittedText';
import { GiftListImage } from '../shared/GiftImage';
import { Price } from '../shared/Price';
import type { GiftItem } from '../catalogue/records';

interface ProductCardProps {
  gift: GiftItem;
  /**
   * Set by the grid, so that two cards and the gap fill a row.
   */
  width: number;
  onPress: () => void;
  onAdd: () => void;
}

/**
 * Extends the add button from 44 to 60 pixels in each direction, where the platform lets touches
 * reach beyond the card.
 */
const HIT_SLOP = 8;

export function ProductCard({ gift, width, onPress, onAdd }: ProductCardProps) {
  const { t } = useTranslation();
  // The add button is a sibling of the large pressable area, not a child, so pressing it does not
  // open the gift. It comes last to lie on top, and the price keeps a right margin to stay clear
  // of it. The ribbon needs a finite weekly limit: 5 shows it, while `undefined` or `Infinity`
  // does not.
  return (
    <View className="overflow-hidden rounded-[20px] bg-surface" style={{ width }}>
      <TouchableOpacity accessibilityRole="button" activeOpacity={0.8} onPress={onPress}>
        <GiftListImage source={gift.image} />
        {Number.isFinite(gift.weeklyLimit) ? (
          <LinearGradient
            colors={['#FF9FBC', '#FF6F9E']}
            start={{ x: 0, y: 0.5 }}
            end={{ x: 1, y: 0.5 }}
            style={{ position: 'absolute', top: 0, right: 0, borderBottomLeftRadius: 12 }}
          >
            <Text className="px-2.5 text-[11px] font-bold leading-[22px] text-white">
              {t('限量')}
            </Text>
          </LinearGradient>
        ) : null}
        <View className="px-2.5 pb-3 pt-2.5">
          <FittedText
            minimumFontScale={0.8}
            className="text-[13px] font-bold leading-[22px] text-text"
          >
            {gift.name}
          </FittedText>
          <ThemedText type="sm" numberOfLines={1} className="mt-0.5 text-text/70">
            {gift.sold}
          </ThemedText>
          <Price amount={gift.price} size={20} className="mr-8 mt-2" />
        </View>
      </TouchableOpacity>
      <TouchableOpacity
        accessibilityRole="button"
        accessibilityLabel={`${t('加入购物车')} ${gift.name}`}
        hitSlop={HIT_SLOP}
        className="absolute bottom-0 right-0 h-11 w-11 items-center justify-center"
        onPress={onAdd}
      >
        <GiftAddIcon />
      </TouchableOpacity>
    </View>
  );
}
