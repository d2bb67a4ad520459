import { router } from 'expo-router';
import { useState } from 'react';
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
import { useSingleGiftCheckout, type GiftTexts } from './useSingleGiftCheckout';

interface GiftDetailSheetProps {
  show: boolean;
  item?: GiftItem;
  /** The id of the role that receives the gift. */
  contactId?: string;
  contactName?: string;
  onClose: () => void;
}

/** Shows the details of a gift, and lets the user buy it. */
export function GiftDetailSheet({ item, ...sheet }: GiftDetailSheetProps) {
  // The texts are kept when the user closes the sheet, and when the user opens another gift.
  const [texts, setTexts] = useState<GiftTexts>({ message: '', extraValue: '' });
  return item ? (
    <GiftSheet key={item.id} item={item} texts={texts} onTextsChange={setTexts} {...sheet} />
  ) : null;
}

interface GiftSheetProps extends GiftDetailSheetProps {
  item: GiftItem;
  texts: GiftTexts;
  onTextsChange: (texts: GiftTexts) => void;
}

function GiftSheet({
  show,
  item,
  texts,
  onTextsChange,
  contactId,
  contactName,
  onClose,
}: GiftSheetProps) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const checkout = useSingleGiftCheckout({
    isSheetOpen: show,
    item,
    texts,
    contactId,
    contactName,
    onBeforeSend: onClose,
  });
  useGiftSheetTracking({ show, giftId: item.id, step: checkout.step, contactId, contactName });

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
              message={texts.message}
              extraValue={texts.extraValue}
              extraField={item.extraFields[0]}
              onQuantityChange={checkout.handleSingleQuantityChange}
              onMessageChange={(message) => onTextsChange({ ...texts, message })}
              onExtraValueChange={(extraValue) => onTextsChange({ ...texts, extraValue })}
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
