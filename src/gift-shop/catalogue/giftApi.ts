import { apiClient, type ApiRequestOptions } from '@/core/api';
import { atomStore, getContacts, giftCodeToNameAtom } from '@/core/state';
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

/*
 * All requests need the server's ids of the role that receives the gifts. If the role is not on the
 * server, the lists are empty, and a purchase fails.
 */

/**
 * Returns the server's ids of a role and of the chat with the role. Returns undefined if the role
 * is not on the server.
 */
export function getGiftContactApiParams(contactId: string) {
  const { serverId: botId, cid } = getContacts().find(({ id }) => id === contactId) ?? {};
  return botId && cid ? { botId, cid } : undefined;
}

/**
 * Stores the names of gifts on the device, for screens that do not load the catalogue. Those screens
 * translate the stored names again, because the user may have changed the app's language.
 */
function storeGiftNames(products: GiftProduct[]): void {
  if (products.length === 0) return;
  atomStore.set(giftCodeToNameAtom, (names) => ({
    ...names,
    ...Object.fromEntries(
      products.map(({ code, name }) => [code, getLocalizedGiftName(code, name)]),
    ),
  }));
}

interface GiftListQuery {
  contactId: string;
  currency?: string;
}

async function fetchProducts({
  contactId,
  currency = settings.walletCurrency,
}: GiftListQuery): Promise<GiftProduct[]> {
  const receiver = getGiftContactApiParams(contactId);
  if (!receiver) return [];
  const { products = [] } = await apiClient.get<{ products?: GiftProduct[] }>(
    '/v1/gift/products/',
    { ...receiver, currency },
  );
  return products;
}

/**
 * Fetches the gifts that the user can buy for a role, and stores their names on the device. Rejects
 * if the request fails.
 */
export async function getGiftList(query: GiftListQuery): Promise<GiftItem[]> {
  const products = await fetchProducts(query);
  storeGiftNames(products);
  return products.map(toGiftItem);
}

/**
 * Fetches the names of the gifts that the user can buy for a role, and stores them on the device.
 * Rejects if the request fails.
 */
export async function fetchAndStoreGiftNamesForRole(contactId: string): Promise<void> {
  const products = await fetchProducts({ contactId });
  storeGiftNames(products);
}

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
    // `hideError` hides the toasts for the statuses 400 and 429.
    { needs: 'orderId', hideError: true, hideErrorStatuses: [409, 500, 502, 503, 504] },
  );
}

interface ReceivedGiftsQuery {
  contactId: string;
  limit?: number;
  /** The key from the response with the previous page. Omitted for the first page. */
  loadMoreKey?: string;
}

interface PageOfReceivedGifts {
  /** The gifts, newest first. */
  entries?: GiftCabinetEntry[];
  nextLoadMoreKey?: string;
}

/**
 * Fetches a page of the gifts that a role has received, as the server returns them. Resolves to
 * undefined if the role is not on the server. Rejects if the request fails.
 */
export async function fetchPageOfReceivedGifts(
  { contactId, limit, loadMoreKey }: ReceivedGiftsQuery,
  options?: ApiRequestOptions,
): Promise<PageOfReceivedGifts | undefined> {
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

/**
 * Fetches a page of the gifts that a role has received, in the format that the app shows. Resolves
 * to an empty page if the role is not on the server.
 */
export async function getGiftCabinetList(query: ReceivedGiftsQuery): Promise<GiftCabinetPage> {
  const { entries = [], nextLoadMoreKey } = (await fetchPageOfReceivedGifts(query)) ?? {};
  return { records: await Promise.all(entries.map(toGiftCabinetRecord)), nextLoadMoreKey };
}
