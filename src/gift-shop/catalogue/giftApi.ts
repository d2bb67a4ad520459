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

/**
 * Returns the server's ids of a role and of the chat with the role. Returns undefined if the role
 * is not on the server.
 */
export function getGiftContactApiParams(contactId: string) {
  const { serverId: botId, cid } = getContacts().find(({ id }) => id === contactId) ?? {};
  return botId && cid ? { botId, cid } : undefined;
}

/** Stores the names of gifts on the device, for screens that do not load the catalogue. */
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
  /**
   * Created for each confirmation. If the server receives several orders with the same key, it
   * carries out only one of them.
   */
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
    // Hide the API client's toasts for these errors. The caller sends the order again, and shows
    // the final result.
    { needs: 'orderId', hideError: true, hideErrorStatuses: [409, 500, 502, 503, 504] },
  );
}

interface CabinetQuery {
  contactId: string;
  limit?: number;
  /** The key from the response with the previous page. Omitted for the first page. */
  loadMoreKey?: string;
}

interface GiftCabinetEntries {
  /** The gifts, newest first. */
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
