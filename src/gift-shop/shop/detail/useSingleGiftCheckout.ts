import { useState } from 'react';
import { isGiftWeeklyLimitExceeded } from '../../cart/addGiftToCart';
import { showGiftWeeklyLimitToast } from '../../cart/giftToasts';
import { validateGiftFieldOrShowError } from '../../shared/validateGiftFieldOrShowError';
import { useConfirmationDialog } from '../../shared/useConfirmationDialog';
import type { GiftItem } from '../../catalogue/records';
import { toCheckoutGifts } from '../../purchase/checkoutGifts';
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

/** The texts that the user has typed. */
export interface GiftTexts {
  /** The message for the role. */
  message: string;
  /** The text for the gift's extra field. Ignored if the gift has no such field. */
  extraValue: string;
}

interface SingleGiftCheckoutOptions {
  /** When the sheet closes, `step` is reset to the details of the gift. */
  isSheetOpen: boolean;
  item: GiftItem;
  texts: GiftTexts;
  contactId?: string;
  contactName?: string;
  onBeforeSend: () => void;
}

/**
 * Handles the purchase of a single gift without the cart. `handleBuyNow` opens the form, and
 * `handleSingleCheckout` opens the dialog with the price.
 */
export function useSingleGiftCheckout({
  isSheetOpen,
  item,
  texts,
  contactId,
  contactName,
  onBeforeSend,
}: SingleGiftCheckoutOptions) {
  const [step, setStep] = useState<GiftSheetStep>('detail');
  // React allows this state change during a render. `endCheckoutTracking` is not needed, because
  // `useGiftSheetTracking` ends the analytics session.
  if (!isSheetOpen && step !== 'detail') setStep('detail');
  const { isOpen: isPaymentDialogOpen, ask, answer } = useConfirmationDialog();
  const [quantity, setQuantity] = useState(1);
  const totalPrice = item.price * quantity;

  /** Returns whether the user may buy this many units, and shows a toast if not. */
  const checkWeeklyLimit = (count: number): boolean => {
    const isExceeded = isGiftWeeklyLimitExceeded(count, item.weeklyLimit);
    if (isExceeded) showGiftWeeklyLimitToast();
    return !isExceeded;
  };

  return {
    step,
    quantity,
    totalPrice,
    isPaymentDialogOpen,
    handleBuyNow(): void {
      if (!checkWeeklyLimit(1)) return;
      beginCheckoutTracking(item.id);
      setQuantity(1);
      setStep('single');
    },
    goBackToDetail(): void {
      endCheckoutTracking();
      setStep('detail');
    },
    handleSingleQuantityChange(delta: 1 | -1): void {
      trackGiftQuantityChange(item.id, delta);
      if (delta > 0 && !checkWeeklyLimit(quantity + delta)) return;
      setQuantity((current) => Math.max(1, current + delta));
    },
    handleSingleCheckout(): void {
      if (!checkWeeklyLimit(quantity)) return;
      if (!validateGiftFieldOrShowError(item.extraFields[0], texts.extraValue)) return;
      trackCheckoutPress(item.id);
      ask();
      trackPaymentDialogView(item.id);
    },
    handleCancelPurchase: () => void answer(),
    async handleConfirmPurchase(): Promise<void> {
      const isFirstAnswer = answer();
      if (!isFirstAnswer) return;
      trackPaymentConfirmation(item.id);
      await sendGiftPurchase({
        ...toCheckoutGifts([{ ...item, quantity }], texts.extraValue),
        contactId,
        contactName,
        message: texts.message.trim(),
        totalPrice,
        trackPageName: 'GIFT_CHECKOUT',
        onBeforeSend,
        clearCartOnSuccess: false,
      });
    },
  };
}
