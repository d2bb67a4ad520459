import { useEffect, useEffectEvent } from 'react';
import { sensorTrack } from '@/core/analytics';
import type { GiftSheetStep } from './useSingleGiftCheckout';

interface GiftSheetState {
  show: boolean;
  giftId: string;
  step: GiftSheetStep;
  contactId?: string;
  contactName?: string;
}

/**
 * Reports each step of the sheet to analytics as a page view. While the sheet is open, analytics
 * treats it as the current page. Afterwards, the shop is the current page again.
 */
export function useGiftSheetTracking({
  show,
  giftId,
  step,
  contactId,
  contactName = '',
}: GiftSheetState): void {
  const page = { id: contactId ?? '', title: contactName, type: 'ROLE' };
  const isCheckout = step === 'single';

  const reportPageView = useEffectEvent(() => {
    sensorTrack.updatePageInfo(page);
    sensorTrack.pageView({
      page_info: page,
      content_info: { id: giftId, type: 'GIFT' },
      event_info: { current_page_name: isCheckout ? 'GIFT_CHECKOUT' : 'GIFT_DETAIL' },
      // `beginCheckoutTracking` created this id when the user pressed "Buy now".
      payment_info: isCheckout ? { session_id: sensorTrack.session_id } : undefined,
    });
  });
  const returnToShopPage = useEffectEvent(() => {
    sensorTrack.setPathname('/gift-shop');
    if (contactId) sensorTrack.updatePageInfo(page);
    else sensorTrack.clearPageInfo();
    sensorTrack.clearSessionId();
  });

  // Each change of the gift, the step or the role counts as a new page view.
  useEffect(() => {
    if (show) reportPageView();
    else returnToShopPage();
  }, [show, giftId, step, contactId]);
}
