import { apiClient } from '@/core/api';
import { settings } from '@/platform/settings';
import { getGiftContactApiParams } from '../catalogue/getGiftContactApiParams';
import type { GiftCheckoutItem, GiftCheckoutResult } from '../catalogue/records';

export interface GiftOrder {
  contactId: string;
  /**
   * A new key for each purchase that the user confirms. If the server receives several orders with
   * the same key, it carries out only one of them.
   */
  idempotencyKey: string;
  items: GiftCheckoutItem[];
  message?: string;
  currency?: string;
}

/** Buys gifts for a role. Rejects if the order fails or its response is lost. */
export async function sendGift({
  contactId,
  idempotencyKey,
  items,
  message,
  currency = settings.walletCurrency,
}: GiftOrder): Promise<GiftCheckoutResult> {
  const receiver = getGiftContactApiParams(contactId);
  if (!receiver) throw new Error('Gift checkout requires botId and cid');
  return apiClient.post(
    '/v1/gift/checkout/',
    { ...receiver, currency, idempotencyKey, items, message: message || undefined },
    // Show no error toasts, because the caller sends the order again and shows the final result.
    { needs: 'orderId', hideErrorStatuses: [400, 409, 429, 500, 502, 503, 504] },
  );
}
