import { useCallback, useState } from 'react';
import { atomStore, createTaskLock, useAtomValue } from '@/core/state';

/** Prevents a second payment while a payment is in progress, even from another screen. */
const purchaseLock = createTaskLock();

/**
 * Asks the user to confirm a purchase before running `buy`. `ask` opens the confirmation, unless a
 * purchase is in progress. `confirm` closes the confirmation and runs `buy`.
 */
export function usePurchaseConfirmation(buy: () => Promise<void>) {
  const [isAsking, setIsAsking] = useState(false);
  const isPurchasing = useAtomValue(purchaseLock.isRunningAtom);

  const ask = useCallback(() => setIsAsking(!atomStore.get(purchaseLock.isRunningAtom)), []);

  /** Closes the confirmation and buys the package. Rejects only if `buy` rejects. */
  async function confirm(): Promise<void> {
    setIsAsking(false);
    await purchaseLock.run(buy);
  }

  return { isAsking, isPurchasing, ask, confirm, cancel: () => setIsAsking(false) };
}
