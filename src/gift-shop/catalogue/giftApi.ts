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

/** The server's names for a role and the chat with it; none while it has not met the role. */
export function getGiftContactApiParams(contactId: string) {
  const { serverId: botId, cid } = getContacts().find(({ id }) => id === contactId) ?? {};
  return botId && cid ? { botId, cid } : undefined;
}

/** Gifts keep their names for places where no catalogue is at hand. */
const rememberNames = (products: GiftProduct[]): void =>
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
  if (products.length > 0) rememberNames(products);
  return products.map(toGiftItem);
}

export interface GiftOrder {
  contactId: string;
  /** One for each confirmation; asked twice with the same one, the server sells once. */
  idempotencyKey: string;
  items: GiftCheckoutItem[];
  message?: string;
  currency?: string;
}

/** Pays for gifts and gives them to the role. */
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
    { ...receiver, currency, idempotencyKey, items, ...(message && { message }) },
    // A server in trouble is asked again, and the user reads how that ended.
    { needs: 'orderId', hideError: true, hideErrorStatuses: [409, 500, 502, 503, 504] },
  );
}

interface CabinetQuery {
  contactId: string;
  limit?: number;
  /** Of the page before; absent for the first one. */
  loadMoreKey?: string;
}

interface GiftCabinetEntries {
  /** The newest first. */
  entries?: GiftCabinetEntry[];
  nextLoadMoreKey?: string;
}

/** Nothing for a role that the server has not met. */
export async function readGiftCabinet(
  { contactId, limit, loadMoreKey }: CabinetQuery,
  options?: ApiRequestOptions,
): Promise<GiftCabinetEntries | undefined> {
  const receiver = getGiftContactApiParams(contactId);
  if (!receiver) return undefined;
  const query = { ...receiver, limit, ...(loadMoreKey && { loadMoreKey }) };
  return apiClient.get('/v1/gift/cabinet/', query, options);
}

export interface GiftCabinetPage {
  records: GiftCabinetRecord[];
  /** Absent on the last page. */
  nextLoadMoreKey?: string;
}

export async function getGiftCabinetList(query: CabinetQuery): Promise<GiftCabinetPage> {
  const { entries = [], nextLoadMoreKey } = (await readGiftCabinet(query)) ?? {};
  return { records: await Promise.all(entries.map(toGiftCabinetRecord)), nextLoadMoreKey };
}
