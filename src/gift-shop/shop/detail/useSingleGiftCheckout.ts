import { useState } from 'react';
import { isGiftWeeklyLimitExceeded } from '../../cart/addGiftToCart';
import { showGiftWeeklyLimitToast } from '../../cart/giftToasts';
import { toCheckoutGifts } from '../../cart/screen/cartRows';
import { validateGiftFieldOrShowError } from '../../shared/validateGiftFieldOrShowError';
import { useConfirmationDialog } from '../../shared/useConfirmationDialog';
import type { GiftItem } from '../../catalogue/records';
import { sendGiftPurchase } from '../../purchase/sendGiftPurchase';
import {
  beginCheckoutTracking,
  endCheckoutTracking,
  trackCheckoutPress,
  trackGiftQuantityChange,
  trackPaymentConfirmation,
  trackPaymentDialogView,
} from './checkoutTracking';

/** What the sheet shows: the details of a gift, or the form to buy this gift without the cart. */
export type GiftSheetStep = 'detail' | 'single';

interface SingleGiftCheckoutOptions {
  /**
   * Whether the sheet is open. When the sheet closes, `step` is reset to the details of the gift.
   * True by default.
   */
  isSheetOpen?: boolean;
  item?: GiftItem;
  contactId?: string;
  contactName?: string;
  onBeforeSend: () => void;
}

/**
 * Handles the purchase of a single gift without the cart. `handleBuyNow` opens the form, and
 * `handleSingleCheckout` opens the dialog with the price.
 *
 * Keeps the typed texts when the user opens another gift. Gifts without an extra field ignore
 * `extraValue`.
 */
export function useSingleGiftCheckout({
  isSheetOpen = true,
  item,
  contactId,
  contactName,
  onBeforeSend,
}: SingleGiftCheckoutOptions) {
  const [step, setStep] = useState<GiftSheetStep>('detail');
  // Reset the step when the sheet closes. React allows this state change during a render.
  // `endCheckoutTracking` is not needed, because `useGiftSheetTracking` ends the analytics session.
  if (!isSheetOpen && step !== 'detail') setStep('detail');
  const { isOpen: isPaymentDialogOpen, ask, answer } = useConfirmationDialog();
  const [quantity, setQuantity] = useState(1);
  const [message, setMessage] = useState('');
  const [extraValue, setExtraValue] = useState('');
  const extraField = item?.extraFields[0];
  const totalPrice = item ? item.price * quantity : 0;

  /** Returns whether the user may buy this many units, and shows a toast if not. */
  const checkWeeklyLimit = (count: number): boolean => {
    const isExceeded = isGiftWeeklyLimitExceeded(count, item?.weeklyLimit);
    if (isExceeded) showGiftWeeklyLimitToast();
    return !isExceeded;
  };

  return {
    step,
    quantity,
    totalPrice,
    message,
    setMessage,
    extraField,
    extraValue,
    setExtraValue,
    isPaymentDialogOpen,
    handleBuyNow(): void {
      if (!item || !checkWeeklyLimit(1)) return;
      beginCheckoutTracking(item.id);
      setQuantity(1);
      setStep('single');
    },
    goBackToDetail(): void {
      endCheckoutTracking();
      setStep('detail');
    },
    handleSingleQuantityChange(delta: 1 | -1): void {
      if (!item) return;
      trackGiftQuantityChange(item.id, delta);
      if (delta > 0 && !checkWeeklyLimit(quantity + delta)) return;
      setQuantity((current) => Math.max(1, current + delta));
    },
    handleSingleCheckout(): void {
      if (!item || !checkWeeklyLimit(quantity)) return;
      if (!validateGiftFieldOrShowError(extraField, extraValue)) return;
      trackCheckoutPress(item.id);
      ask();
      trackPaymentDialogView(item.id);
    },
    handleCancelPurchase: () => void answer(),
    async handleConfirmPurchase(): Promise<void> {
      const isFirstAnswer = answer();
      if (!isFirstAnswer || !item) return;
      trackPaymentConfirmation(item.id);
      await sendGiftPurchase({
        ...toCheckoutGifts([{ ...item, quantity }], extraValue),
        contactId,
        contactName,
        message: message.trim(),
        totalPrice,
        trackPageName: 'GIFT_CHECKOUT',
        onBeforeSend,
        clearCartOnSuccess: false,
      });
    },
  };
}
