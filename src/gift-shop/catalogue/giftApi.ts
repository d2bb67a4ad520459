import { apiClient } from '@/core/api';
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
    { hideError: true, hideErrorStatuses: [409] },
  );
}

interface CabinetQuery {
  contactId: string;
  limit?: number;
  /** Of the page before; absent for the first one. */
  loadMoreKey?: string;
}

export interface GiftCabinetPage {
  records: GiftCabinetRecord[];
  /** Absent on the last page. */
  nextLoadMoreKey?: string;
}

export async function getGiftCabinetList({
  contactId,
  limit,
  loadMoreKey,
}: CabinetQuery): Promise<GiftCabinetPage> {
  const receiver = getGiftContactApiParams(contactId);
  if (!receiver) return { records: [] };
  const { entries = [], nextLoadMoreKey } = await apiClient.get<{
    entries?: GiftCabinetEntry[];
    nextLoadMoreKey?: string;
  }>('/v1/gift/cabinet/', { ...receiver, limit, ...(loadMoreKey && { loadMoreKey }) });
  return { records: await Promise.all(entries.map(toGiftCabinetRecord)), nextLoadMoreKey };
}
