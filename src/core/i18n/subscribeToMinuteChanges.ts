import { AppState } from 'react-native';
import { getServerTime } from '../api/serverTime';

const MINUTE_MS = 60_000;

const listeners = new Set<() => void>();

/** Calls the listeners at the start of every minute. Returns a function that stops the timer. */
function startTimer(): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const notifyListeners = () => listeners.forEach((listener) => listener());
  const waitForFullMinute = () => {
    clearTimeout(timer);
    const remainingMs = MINUTE_MS - (getServerTime() % MINUTE_MS);
    timer = setTimeout(() => {
      waitForFullMinute();
      notifyListeners();
    }, remainingMs);
  };
  waitForFullMinute();
  // Timers do not run while the device sleeps. When the user returns to the app, update the
  // relative times, and start the timer again.
  const subscription = AppState.addEventListener('change', (state) => {
    if (state !== 'active') return;
    waitForFullMinute();
    notifyListeners();
  });
  return () => {
    clearTimeout(timer);
    subscription.remove();
  };
}

/** Stops the timer, which runs only while there are listeners. */
let stopTimer: (() => void) | undefined;

/**
 * Calls the listener at the start of every minute and whenever the user returns to the app, so that
 * it can update relative times, such as "3 minutes ago". Returns a function that unsubscribes.
 */
export function subscribeToMinuteChanges(listener: () => void): () => void {
  listeners.add(listener);
  stopTimer ??= startTimer();
  return () => {
    listeners.delete(listener);
    if (listeners.size > 0) return;
    stopTimer?.();
    stopTimer = undefined;
  };
}
