import { useEffect, useState } from 'react';
import { AppState } from 'react-native';
import { subscribeNetwork } from '@/platform/network';

const RETRY_DELAY_MS = 4000;

/**
 * State of an image that may fail to load. Retries once after a few seconds, and later whenever the
 * network is restored or the user returns to the app.
 */
export function useImageRetry() {
  const [tries, setTries] = useState(1);
  const [isBroken, setIsBroken] = useState(false);
  /**
   * Whether the image is loaded again after a delay if it fails to load. This happens only once.
   */
  const hasAutomaticRetry = tries === 1;
  const tryAgain = () => {
    setIsBroken(false);
    setTries((count) => count + 1);
  };

  useEffect(() => {
    if (!isBroken) return undefined;
    const timer = hasAutomaticRetry ? setTimeout(tryAgain, RETRY_DELAY_MS) : undefined;
    const unsubscribeNetwork = subscribeNetwork((isConnected) => {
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
    /** Whether the image has failed to load, and is not being loaded again yet. */
    isBroken,
    /**
     * The number of times that the image has started to load. Use it as the image's `key`, because
     * only a new component loads the image again.
     */
    tries,
    /**
     * Whether the image has failed to load, and will not be loaded again after a delay, so that the
     * user should see an error.
     */
    hasFailed: isBroken && !hasAutomaticRetry,
    fail: () => setIsBroken(true),
    tryAgain,
  };
}
