import { useCallback, useRef, useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import { buyCallMinutes, toCallPayment } from './buyCallMinutes';
import type { TrtcStoreProduct } from './storeProducts';

/** From the button at the foot to the question, and from its answer to the minutes. */
export function usePurchase(product?: TrtcStoreProduct) {
  const [isAsking, setIsAsking] = useState(false);
  const [isPurchasing, setIsPurchasing] = useState(false);
  // A press may come before the state has reached the button.
  const isRunning = useRef(false);

  const ask = useCallback(() => {
    if (!product || isRunning.current) return;
    sensorTrack.click('consume_shop_click', toCallPayment(product));
    setIsAsking(true);
  }, [product]);

  async function confirm(): Promise<void> {
    if (!product || isRunning.current) return;
    isRunning.current = true;
    setIsAsking(false);
    setIsPurchasing(true);
    await buyCallMinutes(product);
    isRunning.current = false;
    setIsPurchasing(false);
  }

  return { isAsking, isPurchasing, ask, confirm, cancel: () => setIsAsking(false) };
}
