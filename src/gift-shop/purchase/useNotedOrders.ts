import { useEffect } from 'react';
import { useAtomValue } from '@/core/state';
import { useIsConnected } from '@/platform/network';
import { unclearOrdersAtom } from './placeOrder';
import { takeUpOrders } from './takeUpOrders';

/** The first look waits for the start of the app, the last one for a server that takes its time. */
const PASSES = [3_000, 15_000, 60_000, 300_000];

/** Takes up the orders that a reload or a lost line has left without an answer. */
export function useNotedOrders(): void {
  const isOnline = useIsConnected();
  const unclearOrders = useAtomValue(unclearOrdersAtom);
  useEffect(() => {
    if (!isOnline) return undefined;
    const timers = PASSES.map((delay) => setTimeout(() => void takeUpOrders(), delay));
    return () => timers.forEach(clearTimeout);
  }, [isOnline, unclearOrders]);
}
