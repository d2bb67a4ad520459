import { useMemo } from 'react';
import { sensorTrack } from '@/core/analytics';
import { giftCartAtom, useAtomValue } from '@/core/state';
import { useGiftList } from '../../catalogue/useGiftList';
import { addGiftToCart, setGiftQuantity } from '../addGiftToCart';
import { toCartRows } from './cartRows';

export function useGiftCart(contactId?: string) {
  const { gifts, isLoading } = useGiftList(contactId);
  const cart = useAtomValue(giftCartAtom);
  const rows = useMemo(() => toCartRows(cart, gifts), [cart, gifts]);
  const track = (event: string, id: string) =>
    sensorTrack.click(event, { content_info: { id, type: 'GIFT' } });

  return {
    rows,
    isLoading: isLoading && cart.size > 0 && rows.length === 0,
    totalPrice: rows.reduce((sum, { price, quantity }) => sum + price * quantity, 0),
    totalQuantity: rows.reduce((sum, { quantity }) => sum + quantity, 0),
    handleQuantityChange(id: string, delta: 1 | -1): void {
      const row = rows.find((gift) => gift.id === id);
      if (!row) return;
      track(delta > 0 ? 'increase_quantity_click' : 'decrease_quantity_click', id);
      const { weeklyLimit } = row;
      addGiftToCart(id, (current) => Math.max(1, current + delta), { weeklyLimit });
    },
    handleRemove(id: string): void {
      if (!rows.some((row) => row.id === id)) return;
      setGiftQuantity(id, 0);
      track('remove_item_click', id);
    },
  };
}
