import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { ThemedText } from '@/ui/kit';
import { FIGMA_COLOR_TOKENS, useTheme } from '@/ui/theme';
import { CartFooter } from '../../shared/CartFooter';
import { GiftMessageInput } from '../../shared/GiftMessageInput';
import { QuantityStepper } from '../../shared/QuantityStepper';
import { useScrollToFields } from '../../shared/useScrollToFields';
import type { GiftExtraField, GiftItem } from '../../catalogue/records';
import { GiftDetailImage } from './GiftDetailImage';

interface SingleGiftCheckoutViewProps {
  item: GiftItem;
  quantity: number;
  message: string;
  extraValue: string;
  extraField?: GiftExtraField;
  onQuantityChange: (delta: 1 | -1) => void;
  onMessageChange: (message: string) => void;
  onExtraValueChange: (text: string) => void;
  onCheckout: () => void;
}

/**
 * The second step of the sheet: the user chooses a quantity, writes a message and buys the gift.
 */
export function SingleGiftCheckoutView({
  item,
  quantity,
  message,
  extraValue,
  extraField,
  onQuantityChange,
  onMessageChange,
  onExtraValueChange,
  onCheckout,
}: SingleGiftCheckoutViewProps) {
  const { t } = useTranslation();
  const { colorScheme } = useTheme();
  const scrollProps = useScrollToFields();
  return (
    <>
      <ScrollView
        {...scrollProps}
        keyboardShouldPersistTaps="handled"
        className="w-full grow-0"
        contentContainerClassName="items-center gap-2.5 px-4 pb-5 pt-8"
      >
        <View
          className="w-40 overflow-hidden rounded-[20px]"
          style={{ backgroundColor: FIGMA_COLOR_TOKENS[colorScheme].greyPink }}
        >
          <GiftDetailImage source={item.detailImage ?? item.image} />
        </View>
        <ThemedText type="subtitle" role="heading" className="text-center">
          {item.name}
        </ThemedText>
        <View className="h-[52px] w-full flex-row items-center justify-center rounded-full bg-surface">
          <QuantityStepper quantity={quantity} onChange={onQuantityChange} />
        </View>
        <GiftMessageInput
          value={message}
          onChangeText={onMessageChange}
          extraField={extraField}
          extraValue={extraValue}
          onExtraValueChange={onExtraValueChange}
        />
      </ScrollView>
      <CartFooter
        totalPrice={item.price * quantity}
        totalQuantity={quantity}
        submitText={t('立即购买')}
        onCheckout={onCheckout}
      />
    </>
  );
}
