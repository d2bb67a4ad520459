import { useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import { isGiftWeeklyLimitExceeded } from '../../cart/addGiftToCart';
import { showGiftWeeklyLimitToast } from '../../cart/giftToasts';
import { checkExtraText } from '../../shared/checkExtraText';
import { useSingleAnswer } from '../../shared/useSingleAnswer';
import type { GiftItem } from '../../catalogue/records';
import { sendGiftPurchase } from '../../purchase/sendGiftPurchase';

/** Returns the analytics properties of an event about the gift. */
const getTrackInfo = (id: string, type: 'GIFT' | 'gift', page = 'GIFT_CHECKOUT') => ({
  content_info: { id, type },
  event_info: { current_page_name: page },
  payment_info: { session_id: sensorTrack.session_id },
});

interface SingleCheckoutOptions {
  item?: GiftItem;
  contactId?: string;
  contactName?: string;
  /** Called right before the order is sent. */
  onBeforeSend: () => void;
}

/**
 * Handles the purchase of a single gift without the cart. Keeps the typed texts when the user opens
 * another gift.
 */
export function useSingleCheckout({
  item,
  contactId,
  contactName,
  onBeforeSend,
}: SingleCheckoutOptions) {
  const { isOpen: isAsking, ask, answer } = useSingleAnswer();
  const [quantity, setQuantity] = useState(1);
  const [message, setMessage] = useState('');
  const [extraValue, setExtraValue] = useState('');
  const [dialogTotal, setDialogTotal] = useState(0);
  const extraField = item?.extraFields[0];

  /** Returns whether the user may buy this many units, and shows a toast if not. */
  const checkWeeklyLimit = (count: number): boolean => {
    const isExceeded = isGiftWeeklyLimitExceeded(count, item?.weeklyLimit);
    if (isExceeded) showGiftWeeklyLimitToast();
    return !isExceeded;
  };

  return {
    quantity,
    message,
    setMessage,
    extraField,
    extraValue,
    setExtraValue,
    isAsking,
    dialogTotal,
    /**
     * Starts a purchase with a quantity of 1. Returns false if the weekly limit does not allow the
     * purchase.
     */
    startCheckout(): boolean {
      if (!item || !checkWeeklyLimit(1)) return false;
      sensorTrack.updateSessionId();
      sensorTrack.click('buy_now_click', getTrackInfo(item.id, 'GIFT', 'GIFT_DETAIL'));
      setQuantity(1);
      return true;
    },
    handleSingleQuantityChange(delta: 1 | -1): void {
      if (!item) return;
      const event = delta > 0 ? 'increase_quantity_click' : 'decrease_quantity_click';
      sensorTrack.click(event, getTrackInfo(item.id, 'GIFT'));
      if (delta > 0 && !checkWeeklyLimit(quantity + delta)) return;
      setQuantity((current) => Math.max(1, current + delta));
    },
    handleSingleCheckout(): void {
      if (!item || !checkWeeklyLimit(quantity)) return;
      if (!checkExtraText(extraField, extraValue)) return;
      sensorTrack.click('place_order_click', getTrackInfo(item.id, 'GIFT'));
      setDialogTotal(item.price * quantity);
      ask();
      sensorTrack.view('consume_window_view', getTrackInfo(item.id, 'gift'));
    },
    handleCancelPurchase: () => void answer(),
    async handleConfirmPurchase(): Promise<void> {
      const isFirstAnswer = answer();
      if (!isFirstAnswer || !item) return;
      const { id, name, code, price } = item;
      sensorTrack.click('consume_window_click', getTrackInfo(id, 'gift'));
      const extraFields = extraField ? { [extraField.key]: extraValue } : undefined;
      await sendGiftPurchase({
        contactId,
        contactName,
        items: [{ productId: id, quantity, extraFields: extraValue ? extraFields : undefined }],
        giftParamsItems: [{ id, name, code, quantity, price, extraFields }],
        message: message.trim(),
        totalPrice: price * quantity,
        trackPageName: 'GIFT_CHECKOUT',
        onBeforeSend,
        clearCartOnSuccess: false,
      });
    },
  };
}
