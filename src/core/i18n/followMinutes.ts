import { atom } from 'jotai';
import { AppState } from 'react-native';
import { getServerTime } from '../api/serverTime';
import { store } from '../state/accountState';

const MINUTE_MS = 60_000;

/** One timer serves all who look. */
const minuteAtom = atom(0);
minuteAtom.onMount = (set) => {
  const count = () => set((minutes) => minutes + 1);
  let timer: ReturnType<typeof setTimeout>;
  const wait = () => {
    timer = setTimeout(
      () => {
        wait();
        count();
      },
      MINUTE_MS - (getServerTime() % MINUTE_MS),
    );
  };
  wait();
  // A sleeping device runs no timers.
  const foreground = AppState.addEventListener('change', (state) => {
    if (state === 'active') count();
  });
  return () => {
    clearTimeout(timer);
    foreground.remove();
  };
};

/** Tells at each full minute, and whenever the app comes back, that texts about times may be old. */
export const followMinutes = (onMinute: () => void): (() => void) =>
  store.sub(minuteAtom, onMinute);
