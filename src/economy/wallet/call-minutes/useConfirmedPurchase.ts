import { useCallback, useState } from 'react';
import { oneAtATime, store, useAtomValue } from '@/core/state';

/** Whoever leaves the page while it pays must not pay again on the next one. */
const purchase = oneAtATime();

/** A question before the user pays, and the purchase after it: one at a time. */
export function useConfirmedPurchase(buy: () => Promise<void>) {
  const [isAsking, setIsAsking] = useState(false);
  const isPurchasing = useAtomValue(purchase.isRunningAtom);

  const ask = useCallback(() => setIsAsking(!store.get(purchase.isRunningAtom)), []);

  async function confirm(): Promise<void> {
    setIsAsking(false);
    await purchase.run(buy);
  }

  return { isAsking, isPurchasing, ask, confirm, cancel: () => setIsAsking(false) };
}
