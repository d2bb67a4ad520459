import { sensorTrack } from '@/core/analytics';

/* Analytics of the purchase of a single gift. The parameter `id` is the id of the gift. */

const getPageAnalyticsProperties = (id: string, page: 'GIFT_DETAIL' | 'GIFT_CHECKOUT') => ({
  content_info: { id, type: 'GIFT' },
  event_info: { current_page_name: page },
  payment_info: { session_id: sensorTrack.session_id },
});

/**
 * Returns the analytics properties of the payment dialog. Analytics expects the type in lower case
 * for this dialog, but in upper case for pages.
 */
const getDialogAnalyticsProperties = (id: string) => ({
  ...getPageAnalyticsProperties(id, 'GIFT_CHECKOUT'),
  content_info: { id, type: 'gift' },
});

export function beginCheckoutTracking(id: string): void {
  sensorTrack.updateSessionId();
  sensorTrack.click('buy_now_click', getPageAnalyticsProperties(id, 'GIFT_DETAIL'));
}

/**
 * Ends the analytics session of a purchase. Call this when the user returns to the gift's details
 * without buying the gift.
 */
export const endCheckoutTracking = (): void => sensorTrack.clearSessionId();

export function trackGiftQuantityChange(id: string, delta: 1 | -1): void {
  const event = delta > 0 ? 'increase_quantity_click' : 'decrease_quantity_click';
  sensorTrack.click(event, getPageAnalyticsProperties(id, 'GIFT_CHECKOUT'));
}

/** Reports the press that opens the payment dialog. */
export const trackCheckoutPress = (id: string): void =>
  sensorTrack.click('place_order_click', getPageAnalyticsProperties(id, 'GIFT_CHECKOUT'));

export const trackPaymentDialogView = (id: string): void =>
  sensorTrack.view('consume_window_view', getDialogAnalyticsProperties(id));

export const trackPaymentConfirmation = (id: string): void =>
  sensorTrack.click('consume_window_click', getDialogAnalyticsProperties(id));
