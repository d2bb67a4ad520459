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
 * Returns a function that sends the analytics event about the result of a gift purchase. Call this
 * before the payment: the screen ends the analytics session when it closes, which may happen before
 * the result is known.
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
