import { apiClient } from '@/core/api';
import { atomStore, giftCodeToNameAtom } from '@/core/state';
import { settings } from '@/platform/settings';
import { getLocalizedGiftName } from '@/ui/gifts';
import { getGiftContactApiParams } from './getGiftContactApiParams';
import type { GiftItem, GiftProduct } from './records';
import { toGiftItem } from './toGiftItem';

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

/**
 * Fetches the gifts that the user can buy for a role, and stores their names on the device. Returns
 * no gifts if the role is not on the server. Rejects if the request fails.
 */
export async function getGiftList({
  contactId,
  currency = settings.walletCurrency,
}: {
  contactId: string;
  currency?: string;
}): Promise<GiftItem[]> {
  const receiver = getGiftContactApiParams(contactId);
  if (!receiver) return [];
  const query = { ...receiver, currency };
  const { products = [] } = await apiClient.get<{ products?: GiftProduct[] }>(
    '/v1/gift/products/',
    query,
  );
  storeGiftNames(products);
  return products.map(toGiftItem);
}
