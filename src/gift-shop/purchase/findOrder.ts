import { readGiftCabinet } from '../catalogue/giftApi';
import type { GiftCabinetEntry, GiftCheckoutResult } from '../catalogue/records';
import type { NotedOrder } from './notedOrders';

const PAGE_SIZE = 50;

/** The clocks of the device and the server may differ by less than this. */
const CLOCKS_MS = 24 * 60 * 60_000;

/**
 * Looks for an order among the gifts that its role has got, and answers what the checkout would
 * have. Nothing when it is not there; it rejects when nobody can tell.
 */
export async function findOrder({
  key,
  contactId,
  notedAt,
}: NotedOrder): Promise<GiftCheckoutResult | undefined> {
  const found: GiftCabinetEntry[] = [];
  let loadMoreKey: string | undefined;
  do {
    const query = { contactId, limit: PAGE_SIZE, loadMoreKey };
    const page = await readGiftCabinet(query, { hideError: true });
    if (!page) throw new Error('The role of a gift is not there');
    const { entries = [], nextLoadMoreKey } = page;
    const own = entries.filter(({ idempotencyKey }) => idempotencyKey === key);
    found.push(...own);
    const last = entries.at(-1);
    // The gifts of an order stand side by side.
    const isOver = found.length > 0 ? last !== own.at(-1) : isBefore(last, notedAt - CLOCKS_MS);
    loadMoreKey = isOver ? undefined : nextLoadMoreKey;
  } while (loadMoreKey);

  if (!found[0]) return undefined;
  return {
    orderId: found[0].orderId,
    gifts: found.reverse().map(({ id, productCode }) => ({ productCode, cabinetEntryId: id })),
  };
}

const isBefore = (entry: GiftCabinetEntry | undefined, time: number): boolean =>
  !entry || entry.giftedAt < time;
