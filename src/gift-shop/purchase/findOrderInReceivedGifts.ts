import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { fetchPageOfReceivedGifts } from '../cabinet/receivedGifts';
import type { GiftCabinetEntry, GiftCheckoutResult } from '../catalogue/records';
import { isMoreThanADayBeforeOrder, type PendingGiftOrder } from './pendingOrders';

const PAGE_SIZE = 50;

/**
 * Whether the cabinet's next page may contain gifts of the order. The cabinet lists the newest
 * gifts first, and the gifts of one order next to each other.
 */
function canNextPageContainOrder(
  entries: GiftCabinetEntry[],
  order: PendingGiftOrder,
  hasFoundEntries: boolean,
): boolean {
  const lastEntry = entries.at(-1);
  if (!lastEntry) return false;
  if (hasFoundEntries) return lastEntry.idempotencyKey === order.key;
  return !isMoreThanADayBeforeOrder(lastEntry.giftedAt, order);
}

/**
 * Restores the lost response to an order from the gifts in the role's cabinet. Resolves to
 * undefined if the cabinet does not contain the gifts. Rejects if the cabinet cannot be fetched.
 */
export async function findOrderInReceivedGifts(
  order: PendingGiftOrder,
): Promise<GiftCheckoutResult | undefined> {
  const foundEntries: GiftCabinetEntry[] = [];
  let loadMoreKey: string | undefined;
  do {
    const query = { contactId: order.contactId, limit: PAGE_SIZE, loadMoreKey };
    const { entries = [], nextLoadMoreKey } = await fetchPageOfReceivedGifts(
      query,
      WITHOUT_ERROR_TOASTS,
    );
    foundEntries.push(...entries.filter(({ idempotencyKey }) => idempotencyKey === order.key));
    const mayContinue = canNextPageContainOrder(entries, order, foundEntries.length > 0);
    loadMoreKey = mayContinue ? nextLoadMoreKey : undefined;
  } while (loadMoreKey);

  const [firstEntry] = foundEntries;
  if (!firstEntry) return undefined;
  return {
    orderId: firstEntry.orderId,
    // Return the oldest entry first, like the server's response to an order.
    gifts: foundEntries
      .reverse()
      .map(({ id, productCode }) => ({ productCode, cabinetEntryId: id })),
  };
}
