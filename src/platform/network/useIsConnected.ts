import { useEffect, useState } from 'react';
import { isConnected, subscribeToConnectionChanges } from './connection';

/** Returns whether the device is connected to a network, or true while this is unknown. */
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
