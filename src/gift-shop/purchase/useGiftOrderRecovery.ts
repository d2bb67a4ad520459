import { useEffect } from 'react';
import { useAtomValue } from '@/core/state';
import { useIsConnected } from '@/platform/network';
import { lastUnclearGiftOrderAtom } from './placeGiftOrder';
import { recoverPendingGiftOrders } from './recoverPendingGiftOrders';

/**
 * The delays after which the app checks the pending orders, in milliseconds. The first delay gives
 * the app time to start. The last delay gives the server time to carry out an order.
 */
const RECOVERY_DELAYS_MS = [3_000, 15_000, 60_000, 300_000];

/**
 * Checks pending gift orders when the app starts, when the network returns, and when the response
 * to a gift order was lost.
 */
export function useGiftOrderRecovery(): void {
  const isOnline = useIsConnected();
  const lastUnclearOrder = useAtomValue(lastUnclearGiftOrderAtom);
  useEffect(() => {
    if (!isOnline) return undefined;
    const timers = RECOVERY_DELAYS_MS.map((delay) =>
      setTimeout(() => void recoverPendingGiftOrders(), delay),
    );
    return () => timers.forEach(clearTimeout);
  }, [isOnline, lastUnclearOrder]);
}
