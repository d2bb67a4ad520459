import { router } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Arrow } from '@/ui/icons';
import { BottomSheetWrapper, Button } from '@/ui/kit';
import { addGiftToCart } from '../../cart/addGiftToCart';
import { GiftCheckoutModal } from '../../shared/GiftCheckoutModal';
import type { GiftItem } from '../../catalogue/records';
import { GiftDetailView } from './GiftDetailView';
import { SingleGiftCheckoutView } from './SingleGiftCheckoutView';
import { useGiftSheetTracking } from './useGiftSheetTracking';
import { useSingleGiftCheckout } from './useSingleGiftCheckout';

interface GiftDetailSheetProps {
  show: boolean;
  item?: GiftItem;
  /** The id of the role that receives the gift. */
  contactId?: string;
  contactName?: string;
  onClose: () => void;
}

/**
 * Shows the details of a gift, and lets the user buy it. Stays mounted while it is closed, so that
 * typed texts are kept.
 */
export function GiftDetailSheet({
  show,
  item,
  contactId,
  contactName,
  onClose,
}: GiftDetailSheetProps) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const checkout = useSingleGiftCheckout({
    isSheetOpen: show,
    item,
    contactId,
    contactName,
    onBeforeSend: onClose,
  });
  useGiftSheetTracking({ show, giftId: item?.id, step: checkout.step, contactId, contactName });
  if (!item) return null;

  const handleGoToCart = () => {
    onClose();
    router.push({ pathname: '/gift-shop/cart', params: contactId ? { contactId } : undefined });
  };
  const handleAddToCart = () => {
    const { id, weeklyLimit } = item;
    addGiftToCart(id, 1, { weeklyLimit, trackPageName: 'GIFT_DETAIL' });
  };

  const isDetail = checkout.step === 'detail';
  return (
    <>
      <BottomSheetWrapper
        show={show}
        aria-label={item.name}
        className={`overflow-hidden rounded-t-2xl p-0 ${isDetail ? '' : 'bg-background'}`}
        style={{ paddingBottom: isDetail ? bottom + 16 : 0 }}
        onClose={onClose}
      >
        {isDetail ? (
          <GiftDetailView
            item={item}
            onGoToCart={handleGoToCart}
            onAddToCart={handleAddToCart}
            onBuyNow={checkout.handleBuyNow}
          />
        ) : (
          <>
            <SingleGiftCheckoutView
              item={item}
              quantity={checkout.quantity}
              message={checkout.message}
              extraValue={checkout.extraValue}
              extraField={checkout.extraField}
              onQuantityChange={checkout.handleSingleQuantityChange}
              onMessageChange={checkout.setMessage}
              onExtraValueChange={checkout.setExtraValue}
              onCheckout={checkout.handleSingleCheckout}
            />
            <Button
              accessibilityLabel={t('返回')}
              className="absolute left-2 top-4 h-11 w-11"
              onPress={checkout.goBackToDetail}
            >
              <Arrow rotation={180} />
            </Button>
          </>
        )}
        <View
          pointerEvents="none"
          className="absolute top-2 h-2 w-10 self-center rounded-full bg-black/20 dark:bg-white/20"
        />
      </BottomSheetWrapper>
      <GiftCheckoutModal
        visible={checkout.isPaymentDialogOpen}
        totalPrice={checkout.totalPrice}
        contactName={contactName}
        onCancel={checkout.handleCancelPurchase}
        onConfirm={() => void checkout.handleConfirmPurchase()}
      />
    </>
  );
}
