import { useEffect, useEffectEvent, useRef } from 'react';
import { sensorTrack } from '@/core/analytics';

export type GiftSheetStep = 'detail' | 'single';

interface GiftSheetState {
  show: boolean;
  giftId?: string;
  step: GiftSheetStep;
  contactId?: string;
  contactName?: string;
}

/**
 * Reports each step of the sheet to analytics as a page view. When the sheet closes, sets the shop
 * as the current page in analytics.
 */
export function useGiftSheetTracking({
  show,
  giftId,
  step,
  contactId,
  contactName = '',
}: GiftSheetState): void {
  /** Whether the sheet has replaced the shop as the current page in analytics. */
  const isReported = useRef(false);
  const page = { id: contactId ?? '', title: contactName, type: 'ROLE' };

  const report = useEffectEvent(() => {
    isReported.current = true;
    sensorTrack.updatePageInfo(page);
    sensorTrack.pageView({
      page_info: page,
      content_info: { id: giftId, type: 'GIFT' },
      event_info: { current_page_name: step === 'single' ? 'GIFT_CHECKOUT' : 'GIFT_DETAIL' },
      payment_info: step === 'single' ? { session_id: sensorTrack.session_id } : undefined,
    });
  });
  const restoreShopPage = useEffectEvent(() => {
    if (!isReported.current) return;
    isReported.current = false;
    sensorTrack.setPathname('/gift-shop');
    if (contactId) sensorTrack.updatePageInfo(page);
    else sensorTrack.clearPageInfo();
    sensorTrack.clearSessionId();
  });

  // Each change of the gift, the step or the role counts as a new page view.
  useEffect(() => {
    if (!show) restoreShopPage();
    else if (giftId) report();
  }, [show, giftId, step, contactId, contactName]);

  // The sheet stays mounted until the user leaves the shop. So this cleanup also clears the values
  // that the shop has set.
  useEffect(
    () => () => {
      sensorTrack.clearPageInfo();
      sensorTrack.clearSessionId();
    },
    [],
  );
}
