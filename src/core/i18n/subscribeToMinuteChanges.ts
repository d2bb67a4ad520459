import { atom } from 'jotai';
import { AppState } from 'react-native';
import { getServerTime } from '../api/serverTime';
import { atomStore } from '../state/accountState';

const MINUTE_MS = 60_000;

/**
 * Increases at each full minute, so that components can update relative times, such as "3 minutes
 * ago".
 */
const minuteTickCountAtom = atom(0);
minuteTickCountAtom.onMount = (setCount) => {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const increment = () => setCount((count) => count + 1);
  const waitForFullMinute = () => {
    clearTimeout(timer);
    const remainingMs = MINUTE_MS - (getServerTime() % MINUTE_MS);
    timer = setTimeout(() => {
      waitForFullMinute();
      increment();
    }, remainingMs);
  };
  waitForFullMinute();
  // Timers do not run while the device sleeps. When the user returns to the app, update the
  // relative times, and start the timer again.
  const subscription = AppState.addEventListener('change', (state) => {
    if (state !== 'active') return;
    waitForFullMinute();
    increment();
  });
  return () => {
    clearTimeout(timer);
    subscription.remove();
  };
};

/**
 * Calls the listener at each full minute and whenever the user returns to the app, so that it can
 * update relative times. Returns a function that unsubscribes.
 */
export const subscribeToMinuteChanges = (listener: () => void): (() => void) =>
  atomStore.sub(minuteTickCountAtom, listener);
