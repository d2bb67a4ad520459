import { useEffect, useState } from 'react';
import { AppState } from 'react-native';
import { subscribeNetwork } from '@/platform/network';

const SECOND_TRY_MS = 4000;

/**
 * A picture that did not load gets a second try a few seconds later, and further ones when the
 * network or the app comes back.
 */
export function usePictureTries() {
  const [tries, setTries] = useState(1);
  const [isBroken, setIsBroken] = useState(false);
  const tryAgain = () => {
    setIsBroken(false);
    setTries((count) => count + 1);
  };

  useEffect(() => {
    if (!isBroken) return undefined;
    const timer = tries === 1 ? setTimeout(tryAgain, SECOND_TRY_MS) : undefined;
    const stopNetwork = subscribeNetwork((isConnected) => isConnected && tryAgain());
    const foreground = AppState.addEventListener('change', (state) => {
      if (state === 'active') tryAgain();
    });
    return () => {
      clearTimeout(timer);
      stopNetwork();
      foreground.remove();
    };
  }, [isBroken, tries]);

  return {
    /** It did not load, and another try has not begun. */
    isBroken,
    /** For the `key` of the picture, since only a new one loads anew. */
    tries,
    /** Nothing is going to happen by itself, so the user should read why there is no picture. */
    hasFailed: isBroken && tries > 1,
    fail: () => setIsBroken(true),
    tryAgain,
  };
}
