import { atom } from 'jotai';
import { AppState } from 'react-native';
import { useAtomValue } from '@/core/state';
import { formatMomentTime } from './formatMomentTime';

/** Changes each minute and whenever the app comes back; one timer serves all who look. */
const minuteAtom = atom(0);
minuteAtom.onMount = (set) => {
  const tick = () => set((count) => count + 1);
  const timer = setInterval(tick, 60_000);
  const foreground = AppState.addEventListener('change', (state) => {
    if (state === 'active') tick();
  });
  return () => {
    clearInterval(timer);
    foreground.remove();
  };
};

/** How long ago something happened, which stays true while it is shown. */
export function useTimeAgo(time: number, format: (time: number) => string = formatMomentTime) {
  useAtomValue(minuteAtom);
  return format(time);
}
