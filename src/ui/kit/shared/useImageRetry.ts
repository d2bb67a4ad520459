import { useEffect, useState } from 'react';
import { AppState } from 'react-native';
import { subscribeToConnectionChanges } from '@/platform/network';

const RETRY_DELAY_MS = 4000;

/**
 * State of an image that may fail to load. Retries once after a few seconds, and later whenever the
 * network is restored or the user returns to the app.
 */
export function useImageRetry() {
  const [tries, setTries] = useState(1);
  const [isBroken, setIsBroken] = useState(false);
  /**
   * Whether a failed image is loaded again after a delay. This happens only after the first
   * failure.
   */
  const hasAutomaticRetry = tries === 1;
  const tryAgain = () => {
    setIsBroken(false);
    setTries((count) => count + 1);
  };

  useEffect(() => {
    if (!isBroken) return undefined;
    const timer = hasAutomaticRetry ? setTimeout(tryAgain, RETRY_DELAY_MS) : undefined;
    // The subscription reports only changes of the connection, not its current state. Otherwise,
    // each failed attempt would immediately start the next one.
    const unsubscribeNetwork = subscribeToConnectionChanges((isConnected) => {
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
     * Whether to show an error, because the image has failed to load and no automatic retry
     * follows.
     */
    hasFailed: isBroken && !hasAutomaticRetry,
    fail: () => setIsBroken(true),
    tryAgain,
  };
}
