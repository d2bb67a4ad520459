import { Image } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { Keyboard, ScrollView, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useRouteParams } from '@/core/routes';
import { useContact } from '@/roles/contacts';
import { LoadingState, ThemedText, useKeyboardPadding } from '@/ui/kit';
import { BalanceChip } from '../../shared/BalanceChip';
import { CartFooter } from '../../shared/CartFooter';
import { GiftCheckoutModal } from '../../shared/GiftCheckoutModal';
import { GiftShopHeader, useGiftShopHeaderHeight } from '../../shared/GiftShopHeader';
import { GiftMessageInput } from '../../shared/GiftMessageInput';
import { useScrollToFields } from '../../shared/useScrollToFields';
import { useShopViewTracking } from '../../shared/useShopViewTracking';
import { CartItemList } from './CartItemList';
import { useGiftCart } from './useGiftCart';
import { useCartCheckout } from './useCartCheckout';

const emptyCartImage = require('../../../../assets/economy/shop/empty-cart.png') as number;

export function CartPage() {
  const { t } = useTranslation();
  const { contactId } = useRouteParams<{ contactId: string }>();
  const { contact } = useContact(contactId ?? '');
  const { rows, isLoading, totalPrice, totalQuantity, ...changes } = useGiftCart(contactId);
  const checkout = useCartCheckout({ contactId, contact, rows, totalPrice });
  const paddingTop = useGiftShopHeaderHeight() + 14;
  const scrollProps = useScrollToFields();
  useShopViewTracking('/gift-shop/cart', contact);

  return (
    <Animated.View className="flex-1 bg-background" style={useKeyboardPadding()}>
      <GiftShopHeader title={t('购物车')} right={<BalanceChip />} />
      {isLoading ? (
        <LoadingState />
      ) : rows.length === 0 ? (
        <View className="flex-1 justify-center" style={{ paddingTop }}>
          <Image
            source={emptyCartImage}
            accessibilityLabel=""
            contentFit="contain"
            // On short screens, shrink the image instead of the text.
            style={{ width: '100%', aspectRatio: 390 / 240, flexShrink: 1, minHeight: 0 }}
          />
          <ThemedText type="moment" className="px-8 pb-4 text-center text-text/70">
            {t('购物车里还没有礼物呦，快去商店看看吧')}
          </ThemedText>
          <View className="max-h-12 flex-1" />
        </View>
      ) : (
        <View className="flex-1">
          <ScrollView
            {...scrollProps}
            keyboardShouldPersistTaps="handled"
            keyboardDismissMode="on-drag"
            contentContainerClassName="gap-4 px-4 pb-6"
            contentContainerStyle={{ paddingTop }}
          >
            <CartItemList
              items={rows}
              onQuantityChange={changes.handleQuantityChange}
              onRemove={changes.handleRemove}
            />
            <GiftMessageInput
              value={checkout.message}
              onChangeText={checkout.setMessage}
              extraField={checkout.extraField}
              extraValue={checkout.extraText}
              onExtraValueChange={checkout.setExtraText}
            />
          </ScrollView>
        </View>
      )}
      <View onTouchStart={Keyboard.dismiss}>
        <CartFooter
          totalPrice={totalPrice}
          totalQuantity={totalQuantity}
          onCheckout={checkout.handleCheckout}
        />
      </View>
      <GiftCheckoutModal
        visible={checkout.isPaymentDialogOpen}
        totalPrice={totalPrice}
        contactName={contact?.name}
        onCancel={checkout.handleCancelPurchase}
        onConfirm={() => void checkout.handleConfirmPurchase()}
      />
    </Animated.View>
  );
}
