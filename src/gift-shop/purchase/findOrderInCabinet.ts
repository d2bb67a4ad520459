import { fetchCabinetEntries } from '../catalogue/giftApi';
import type { GiftCabinetEntry, GiftCheckoutResult } from '../catalogue/records';
import type { PendingGiftOrder } from './pendingOrders';

const PAGE_SIZE = 50;

/** The max difference between the clocks of the device and the server. */
const MAX_CLOCK_DIFFERENCE_MS = 24 * 60 * 60_000;

/**
 * Finds out whether an order was carried out although its response was lost. For this, looks for
 * the order's gifts in the role's cabinet. Resolves to the content of the lost response, or to
 * undefined if the order was not carried out. Rejects if the cabinet cannot be fetched.
 */
export async function findOrderInCabinet({
  key,
  contactId,
  notedAt,
}: PendingGiftOrder): Promise<GiftCheckoutResult | undefined> {
  const foundEntries: GiftCabinetEntry[] = [];
  let loadMoreKey: string | undefined;
  do {
    const query = { contactId, limit: PAGE_SIZE, loadMoreKey };
    const page = await fetchCabinetEntries(query, { hideError: true });
    if (!page) throw new Error('The role of a gift order does not exist');
    const { entries = [], nextLoadMoreKey } = page;
    const matchingEntries = entries.filter(({ idempotencyKey }) => idempotencyKey === key);
    foundEntries.push(...matchingEntries);

    // Entries are sorted from new to old, and the entries of an order are adjacent. So after a
    // match, only continue if the last entry of this page matches as well. Before a match, continue
    // until the entries are older than the order.
    const lastEntry = entries.at(-1);
    const mayContinueOnNextPage =
      foundEntries.length > 0
        ? lastEntry === matchingEntries.at(-1)
        : lastEntry !== undefined && lastEntry.giftedAt >= notedAt - MAX_CLOCK_DIFFERENCE_MS;
    loadMoreKey = mayContinueOnNextPage ? nextLoadMoreKey : undefined;
  } while (loadMoreKey);

  const [firstEntry] = foundEntries;
  if (!firstEntry) return undefined;
  return {
    orderId: firstEntry.orderId,
    gifts: foundEntries
      .reverse()
      .map(({ id, productCode }) => ({ productCode, cabinetEntryId: id })),
  };
}
