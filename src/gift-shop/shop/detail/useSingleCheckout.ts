import { useState } from 'react';
import { isGiftWeeklyLimitExceeded } from '../../cart/addGiftToCart';
import { showGiftWeeklyLimitToast } from '../../cart/giftToasts';
import { checkExtraFieldIsFilled } from '../../shared/checkExtraFieldIsFilled';
import { useConfirmationState } from '../../shared/useConfirmationState';
import type { GiftItem } from '../../catalogue/records';
import { sendGiftPurchase } from '../../purchase/sendGiftPurchase';
import {
  beginCheckoutTracking,
  trackCheckoutPress,
  trackPaymentConfirmation,
  trackPaymentDialogView,
  trackQuantityChange,
} from './checkoutTracking';

interface SingleCheckoutOptions {
  item?: GiftItem;
  contactId?: string;
  contactName?: string;
  /** Called right before the order is sent. */
  onBeforeSend: () => void;
}

/**
 * Handles the purchase of a single gift without the cart, in three steps:
 * 1. `startCheckout`: the user has pressed "Buy now", and chooses a quantity and enters texts.
 * 2. `handleSingleCheckout`: the user has pressed the button below, and a dialog shows the price.
 * 3. `handleConfirmPurchase` or `handleCancelPurchase`: the user has answered the dialog.
 *
 * Keeps the typed texts when the user opens another gift.
 */
export function useSingleCheckout({
  item,
  contactId,
  contactName,
  onBeforeSend,
}: SingleCheckoutOptions) {
  const { isOpen: isAsking, ask, answer } = useConfirmationState();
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
    /** Returns false if the weekly limit does not allow the purchase of one unit. */
    startCheckout(): boolean {
      if (!item || !checkWeeklyLimit(1)) return false;
      beginCheckoutTracking(item.id);
      setQuantity(1);
      return true;
    },
    handleSingleQuantityChange(delta: 1 | -1): void {
      if (!item) return;
      trackQuantityChange(item.id, delta);
      if (delta > 0 && !checkWeeklyLimit(quantity + delta)) return;
      setQuantity((current) => Math.max(1, current + delta));
    },
    handleSingleCheckout(): void {
      if (!item || !checkWeeklyLimit(quantity)) return;
      if (!checkExtraFieldIsFilled(extraField, extraValue)) return;
      trackCheckoutPress(item.id);
      setDialogTotal(item.price * quantity);
      ask();
      trackPaymentDialogView(item.id);
    },
    handleCancelPurchase: () => void answer(),
    async handleConfirmPurchase(): Promise<void> {
      const isFirstAnswer = answer();
      if (!isFirstAnswer || !item) return;
      const { id, name, code, price } = item;
      trackPaymentConfirmation(id);
      const extraFields = extraField ? { [extraField.key]: extraValue } : undefined;
      // If the text is empty, do not send the field to the server. Only the message in the chat
      // contains the empty field.
      const sentExtraFields = extraValue ? extraFields : undefined;
      await sendGiftPurchase({
        contactId,
        contactName,
        items: [{ productId: id, quantity, extraFields: sentExtraFields }],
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
