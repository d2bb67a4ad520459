import { useCallback, useRef, useState } from 'react';

/** A question before the user pays, and the purchase after it: one at a time. */
export function useConfirmedPurchase(buy: () => Promise<void>) {
  const [isAsking, setIsAsking] = useState(false);
  const [isPurchasing, setIsPurchasing] = useState(false);
  // A press may come before the state has reached the button.
  const isRunning = useRef(false);

  const ask = useCallback(() => setIsAsking(!isRunning.current), []);

  async function confirm(): Promise<void> {
    if (isRunning.current) return;
    isRunning.current = true;
    setIsAsking(false);
    setIsPurchasing(true);
    try {
      await buy();
    } finally {
      isRunning.current = false;
      setIsPurchasing(false);
    }
  }

  return { isAsking, isPurchasing, ask, confirm, cancel: () => setIsAsking(false) };
}
