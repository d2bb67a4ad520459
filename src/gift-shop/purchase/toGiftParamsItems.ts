import type { GiftParamsItem } from '@/model';
import type { GiftCheckoutResult } from '../catalogue/records';

/**
 * A bought gift whose entry in the role's cabinet is not known yet. The server's response contains
 * the entry.
 */
export type PaidGift = Omit<GiftParamsItem, 'cabinetEntryId'>;

/** Returns one item for each unit of the gifts, with its cabinet entry if the server has named one. */
export function toGiftParamsItems(
  paidGifts: PaidGift[],
  cabinetEntries: GiftCheckoutResult['gifts'] = [],
): GiftParamsItem[] {
  return paidGifts.flatMap((gift) => {
    const entries = cabinetEntries.filter(({ productCode }) => productCode === gift.code);
    return Array.from({ length: gift.quantity }, (_, unitIndex) => ({
      ...gift,
      quantity: 1,
      cabinetEntryId: (entries[unitIndex] ?? entries[0])?.cabinetEntryId,
    }));
  });
}
