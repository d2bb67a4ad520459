import { useEffect, useState } from 'react';
import { AppState } from 'react-native';
import { subscribeToConnectionChanges } from '@/platform/network';

const RETRY_DELAY_MS = 4000;

/**
 * Decides when to reload a broken image: once after a few seconds, and later whenever the network
 * is restored or the user returns to the app. If the image can change, use its URI as the `key` of
 * the calling component, to reset the retries.
 */
export function useImageRetry() {
  const [tries, setTries] = useState(1);
  const [isBroken, setIsBroken] = useState(false);
  /** Whether to load the image again after `RETRY_DELAY_MS`. Only done after the first failure. */
  const hasAutomaticRetry = tries === 1;
  const tryAgain = () => {
    setIsBroken(false);
    setTries((count) => count + 1);
  };

  useEffect(() => {
    if (!isBroken) return undefined;
    const timer = hasAutomaticRetry ? setTimeout(tryAgain, RETRY_DELAY_MS) : undefined;
    // The listener is called only when the connection changes, and not immediately. An immediate
    // call would start the next attempt directly after each failure.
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
