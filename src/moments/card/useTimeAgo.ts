import { useSyncExternalStore } from 'react';
import { subscribeToMinuteChanges } from '@/core/i18n/subscribeToMinuteChanges';
import { formatMomentTime } from './formatMomentTime';

/** Returns a text that says how long ago something happened. The text is updated every minute. */
export function useTimeAgo(
  time: number,
  format: (time: number) => string = formatMomentTime,
): string {
  const getText = () => format(time);
  return useSyncExternalStore(subscribeToMinuteChanges, getText, getText);
}
