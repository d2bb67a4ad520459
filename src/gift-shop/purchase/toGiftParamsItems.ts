import type { GiftParamsItem } from '@/model';
import type { GiftCheckoutResult } from '../catalogue/records';

/** A bought gift before the server has said where its units stand. */
export type PaidGift = Omit<GiftParamsItem, 'cabinetEntryId'>;

/** One item for each unit, with its place in the cabinet as far as the server names it. */
export function toGiftParamsItems(
  paid: PaidGift[],
  gifts: GiftCheckoutResult['gifts'] = [],
): GiftParamsItem[] {
  return paid.flatMap((gift) => {
    const entries = gifts.filter(({ productCode }) => productCode === gift.code);
    return Array.from({ length: gift.quantity }, (_, unit) => ({
      ...gift,
      quantity: 1,
      cabinetEntryId: (entries[unit] ?? entries[0])?.cabinetEntryId,
    }));
  });
}
