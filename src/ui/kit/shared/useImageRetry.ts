import { useEffect, useState } from 'react';
import { AppState } from 'react-native';
import { subscribeToNetwork } from '@/platform/network';

const RETRY_DELAY_MS = 4000;

/**
 * State of an image that may fail to load. Retries once after a few seconds, and later whenever the
 * network is restored or the user returns to the app.
 */
export function useImageRetry() {
  const [tries, setTries] = useState(1);
  const [isBroken, setIsBroken] = useState(false);
  /**
   * Whether a failure leads to an automatic retry after a delay. This is the case only for the
   * first failure.
   */
  const hasAutomaticRetry = tries === 1;
  const tryAgain = () => {
    setIsBroken(false);
    setTries((count) => count + 1);
  };

  useEffect(() => {
    if (!isBroken) return undefined;
    const timer = hasAutomaticRetry ? setTimeout(tryAgain, RETRY_DELAY_MS) : undefined;
    // Called only when the network is lost or restored, not with the current state. So this does
    // not repeat the load again and again.
    const unsubscribeNetwork = subscribeToNetwork((isConnected) => {
      if (isConnected) tryAgain();
    });
    const subscription = AppState.addEventListener('change', (state) => {
      if (state === 'active') tryAgain();
    });
    return () => {
      clearTimeout(timer);
      unsubscribeNetwork();
      subscription.remove();
    };
  }, [isBroken, hasAutomaticRetry]);

  return {
    /** Whether the last attempt to load the image has failed, and no retry has begun since. */
    isBroken,
    /**
     * The number of times that the image has started to load. Use it as the image's `key`, because
     * only a new component loads the image again.
     */
    tries,
    /**
     * Whether to show an error: the image has failed to load, and no retry after a delay follows.
     */
    hasFailed: isBroken && !hasAutomaticRetry,
    fail: () => setIsBroken(true),
    tryAgain,
  };
}
