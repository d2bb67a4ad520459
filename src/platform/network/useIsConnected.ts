import { useEffect, useState } from 'react';
import { isConnected, subscribeToConnectionChanges } from './connection';

/**
 * Returns whether the device has a network. Returns true until the device has reported its state.
 */
export function useIsConnected(): boolean {
  const [connected, setConnected] = useState(true);
  useEffect(() => {
    let isMounted = true;
    const updateConnected = (isNowConnected: boolean) => {
      if (isMounted) setConnected(isNowConnected);
    };
    void isConnected().then(updateConnected);
    const unsubscribe = subscribeToConnectionChanges(updateConnected);
    return () => {
      isMounted = false;
      unsubscribe();
    };
  }, []);
  return connected;
}
