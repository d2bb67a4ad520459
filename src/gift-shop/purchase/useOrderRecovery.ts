import { useEffect } from 'react';
import { useAtomValue } from '@/core/state';
import { useIsConnected } from '@/platform/network';
import { unclearOrderCountAtom } from './placeGiftOrder';
import { recoverPendingGiftOrders } from './recoverPendingGiftOrders';

/**
 * When to look for pending orders, in milliseconds. The first delay lets the app start. The last one
 * gives the server time to carry out an order.
 */
const RECOVERY_DELAYS_MS = [3_000, 15_000, 60_000, 300_000];

/** Recovers pending gift orders after the start, when the network returns, and after a lost response. */
export function useOrderRecovery(): void {
  const isOnline = useIsConnected();
  const unclearOrderCount = useAtomValue(unclearOrderCountAtom);
  useEffect(() => {
    if (!isOnline) return undefined;
    const timers = RECOVERY_DELAYS_MS.map((delay) =>
      setTimeout(() => void recoverPendingGiftOrders(), delay),
    );
    return () => timers.forEach(clearTimeout);
  }, [isOnline, unclearOrderCount]);
}
