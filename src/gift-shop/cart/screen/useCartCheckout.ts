import { useNavigation } from 'expo-router';
import { useEffect, useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import type { Contact } from '@/model';
import { goBackOrToTabs } from '@/ui/kit';
import { toCheckoutGifts } from '../../purchase/checkoutGifts';
import { sendGiftPurchase } from '../../purchase/sendGiftPurchase';
import { isGiftWeeklyLimitExceeded } from '../addGiftToCart';
import { showGiftWeeklyLimitToast } from '../giftToasts';
import { validateGiftFieldOrShowError } from '../../shared/validateGiftFieldOrShowError';
import { useConfirmationDialog } from '../../shared/useConfirmationDialog';
import type { CartRow } from './cartRows';

const getPaymentAnalyticsProperties = () => ({
  payment_info: { session_id: sensorTrack.session_id },
});

interface CartCheckoutOptions {
  contactId?: string;
  contact?: Contact;
  rows: CartRow[];
  totalPrice: number;
}

/** Handles the purchase of the cart: the message for the role, the confirmation and the payment. */
export function useCartCheckout({ contactId, contact, rows, totalPrice }: CartCheckoutOptions) {
  const navigation = useNavigation();
  const { isOpen: isPaymentDialogOpen, ask, answer } = useConfirmationDialog();
  const [message, setMessage] = useState('');
  const [extraText, setExtraText] = useState('');
  const extraField = rows.find(({ extraFields }) => extraFields.length > 0)?.extraFields[0];

  useEffect(() => () => sensorTrack.clearSessionId(), []);

  return {
    message,
    setMessage,
    extraField,
    extraText,
    setExtraText,
    isPaymentDialogOpen,
    handleCheckout(): void {
      if (rows.some((row) => isGiftWeeklyLimitExceeded(row.quantity, row.weeklyLimit))) {
        showGiftWeeklyLimitToast();
        return;
      }
      if (!validateGiftFieldOrShowError(extraField, extraText)) return;
      sensorTrack.updateSessionId();
      sensorTrack.click('place_order_click', getPaymentAnalyticsProperties());
      ask();
      sensorTrack.view('consume_window_view', getPaymentAnalyticsProperties());
    },
    handleCancelPurchase(): void {
      // If the user presses "Cancel" right after "Confirm", `answer` returns false, because the
      // dialog is already answered. The payment continues, and its analytics events still need the
      // session id.
      const isCancelled = answer();
      if (isCancelled) sensorTrack.clearSessionId();
    },
    async handleConfirmPurchase(): Promise<void> {
      const isFirstAnswer = answer();
      if (!isFirstAnswer) return;
      sensorTrack.click('consume_window_click', getPaymentAnalyticsProperties());
      const isBought = await sendGiftPurchase({
        ...toCheckoutGifts(rows, extraText),
        contactId,
        contactName: contact?.name,
        message: message.trim(),
        totalPrice,
        trackPageName: 'GIFT_CART',
        onSuccess: () => {
          if (navigation.isFocused()) goBackOrToTabs();
        },
      });
      if (isBought) sensorTrack.clearSessionId();
    },
  };
}
