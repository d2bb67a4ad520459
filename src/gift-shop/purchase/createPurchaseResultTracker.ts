import { sensorTrack } from '@/core/analytics';

interface TrackedPurchase {
  contactId?: string;
  contactName?: string;
  trackPageName?: string;
}

type TrackPurchaseResult = (
  event: 'consume_success' | 'consume_failed',
  content: object,
  payment?: object,
) => void;

/**
 * Returns a function that reports the result of a gift purchase to analytics. Create this function
 * before the payment: it keeps the analytics session id, which is cleared when the screen closes.
 */
export function createPurchaseResultTracker({
  contactId,
  contactName = '',
  trackPageName,
}: TrackedPurchase): TrackPurchaseResult {
  const { session_id } = sensorTrack;
  return (event, content, payment = {}) =>
    sensorTrack.track(event, {
      content_info: { ...content, type: 'gift' },
      event_info: trackPageName ? { current_page_name: trackPageName } : undefined,
      page_info: contactId ? { id: contactId, title: contactName, type: 'ROLE' } : undefined,
      payment_info: { ...payment, session_id },
    });
}
