import type { GiftParamsItem } from '@/model';
import type { GiftCheckoutResult } from '../catalogue/records';

/**
 * A bought gift before the server has responded. `cabinetEntryId`, the gift's id in the role's gift
 * cabinet, is still unknown.
 */
export type OrderedGiftWithoutServerId = Omit<GiftParamsItem, 'cabinetEntryId'>;

/**
 * Splits bought gifts into single units. Each unit contains the id of its entry in the role's
 * cabinet, if the server has returned this id.
 */
export function splitIntoSingleGifts(
  paidGifts: OrderedGiftWithoutServerId[],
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
