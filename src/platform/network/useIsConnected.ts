import { useEffect, useState } from 'react';
import { isConnected, subscribeNetwork } from './connection';

/** Follows the network; true until the first answer. */
export function useIsConnected(): boolean {
  const [connected, setConnected] = useState(true);
  useEffect(() => {
    let current = true;
    const follow = (next: boolean) => {
      if (current) setConnected(next);
    };
    void isConnected().then(follow);
    const unsubscribe = subscribeNetwork(follow);
    return () => {
      current = false;
      unsubscribe();
    };
  }, []);
  return connected;
}
