import { apiClient, type ApiRequestOptions } from '@/core/api';
import { getContacts, giftCodeToNameAtom, store } from '@/core/state';
import { settings } from '@/platform/settings';
import { getLocalizedGiftName } from '@/ui/gifts';
import type {
  GiftCabinetEntry,
  GiftCabinetRecord,
  GiftCheckoutItem,
  GiftCheckoutResult,
  GiftItem,
  GiftProduct,
} from './records';
import { toGiftCabinetRecord } from './toGiftCabinetRecord';
import { toGiftItem } from './toGiftItem';

/** Returns the server's ids of a role and the chat with it, or undefined if the server has none. */
export function getGiftContactApiParams(contactId: string) {
  const { serverId: botId, cid } = getContacts().find(({ id }) => id === contactId) ?? {};
  return botId && cid ? { botId, cid } : undefined;
}

/** Stores the names of gifts for screens that do not load the catalogue. */
const storeGiftNames = (products: GiftProduct[]): void =>
  store.set(giftCodeToNameAtom, (names) => ({
    ...names,
    ...Object.fromEntries(
      products.map(({ code, name }) => [code, getLocalizedGiftName(code, name)]),
    ),
  }));

interface GiftListQuery {
  contactId: string;
  currency?: string;
}

export async function getGiftList({
  contactId,
  currency = settings.walletCurrency,
}: GiftListQuery): Promise<GiftItem[]> {
  const receiver = getGiftContactApiParams(contactId);
  if (!receiver) return [];
  const { products = [] } = await apiClient.get<{ products?: GiftProduct[] }>(
    '/v1/gift/products/',
    { ...receiver, currency },
  );
  if (products.length > 0) storeGiftNames(products);
  return products.map(toGiftItem);
}

export interface GiftOrder {
  contactId: string;
  /** Created for each confirmation. The server carries out only one order with the same key. */
  idempotencyKey: string;
  items: GiftCheckoutItem[];
  message?: string;
  currency?: string;
}

/** Buys gifts for a role. Rejects if the order has failed or its response was lost. */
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
    // The caller tries again after these errors, and shows the final result itself.
    { needs: 'orderId', hideError: true, hideErrorStatuses: [409, 500, 502, 503, 504] },
  );
}

interface CabinetQuery {
  contactId: string;
  limit?: number;
  /** The key that the previous page returned. Missing for the first page. */
  loadMoreKey?: string;
}

interface GiftCabinetEntries {
  /** Sorted from new to old. */
  entries?: GiftCabinetEntry[];
  nextLoadMoreKey?: string;
}

/**
 * Fetches a page of the gifts that a role has received. Resolves to undefined if the server does
 * not know the role. Rejects if the request fails.
 */
export async function fetchGiftCabinet(
  { contactId, limit, loadMoreKey }: CabinetQuery,
  options?: ApiRequestOptions,
): Promise<GiftCabinetEntries | undefined> {
  const receiver = getGiftContactApiParams(contactId);
  if (!receiver) return undefined;
  const query = { ...receiver, limit, loadMoreKey: loadMoreKey || undefined };
  return apiClient.get('/v1/gift/cabinet/', query, options);
}

export interface GiftCabinetPage {
  records: GiftCabinetRecord[];
  /** Missing on the last page. */
  nextLoadMoreKey?: string;
}

export async function getGiftCabinetList(query: CabinetQuery): Promise<GiftCabinetPage> {
  const { entries = [], nextLoadMoreKey } = (await fetchGiftCabinet(query)) ?? {};
  return { records: await Promise.all(entries.map(toGiftCabinetRecord)), nextLoadMoreKey };
}
