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
  const tryAgain = () => {
    setIsBroken(false);
    setTries((count) => count + 1);
  };

  useEffect(() => {
    if (!isBroken) return undefined;
    const timer = tries === 1 ? setTimeout(tryAgain, RETRY_DELAY_MS) : undefined;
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
  }, [isBroken, tries]);

  return {
    /** Whether the last attempt has failed and no new attempt has begun. */
    isBroken,
    /**
     * Number of attempts. Use it as the image's `key`, because only a new component loads the image
     * again.
     */
    tries,
    /** Whether no further attempt is scheduled, so that the user should see an error. */
    hasFailed: isBroken && tries > 1,
    fail: () => setIsBroken(true),
    tryAgain,
  };
}
