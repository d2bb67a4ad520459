import { useCallback, useState } from 'react';
import { atomStore, createExclusiveTask, useAtomValue } from '@/core/state';

/** Prevents a second payment while a payment is in progress, even from another screen. */
const purchaseTask = createExclusiveTask();

/**
 * Asks the user to confirm a purchase before running `buy`. `ask` opens the confirmation, unless a
 * purchase is in progress. `confirm` closes the confirmation and runs `buy`.
 */
export function usePurchaseConfirmation(buy: () => Promise<void>) {
  const [isAsking, setIsAsking] = useState(false);
  const isPurchasing = useAtomValue(purchaseTask.isRunningAtom);

  const ask = useCallback(() => setIsAsking(!atomStore.get(purchaseTask.isRunningAtom)), []);

  /** Closes the confirmation and buys the package. Rejects only if `buy` rejects. */
  async function confirm(): Promise<void> {
    setIsAsking(false);
    await purchaseTask.run(buy);
  }

  return { isAsking, isPurchasing, ask, confirm, cancel: () => setIsAsking(false) };
}
