import type { GiftParamsItem } from '@/model';
import type { GiftCheckoutResult } from '../catalogue/records';

/**
 * A gift that the user has ordered. The gift's id in the role's gift cabinet (`cabinetEntryId`) is
 * missing, because the server creates this id.
 */
export type OrderedGift = Omit<GiftParamsItem, 'cabinetEntryId'>;

/**
 * Splits each gift into single units. Each unit gets the id of its entry in the role's gift
 * cabinet, if the server has returned this id.
 */
export function splitIntoSingleGifts(
  paidGifts: OrderedGift[],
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
