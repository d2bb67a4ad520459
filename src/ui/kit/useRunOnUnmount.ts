import { useEffect } from 'react';
import { useIsMounted } from './useIsMounted';
import { useStableCallbacks } from './useStableCallbacks';

/**
 * Calls the latest `callback` after the component has unmounted, except if React's strict mode
 * immediately mounts the component again.
 */
export function useRunOnUnmount(callback: () => void): void {
  const isMounted = useIsMounted();
  const { run } = useStableCallbacks({ run: callback });
  useEffect(() => {
    return () => {
      // React's strict mode unmounts each component and immediately mounts it again. So wait a
      // moment, and only call the callback if the component stays unmounted.
      void Promise.resolve().then(() => {
        if (!isMounted()) run();
      });
    };
  }, [isMounted, run]);
}
