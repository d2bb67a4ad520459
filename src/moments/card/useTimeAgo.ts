import { useSyncExternalStore } from 'react';
import { subscribeToMinutes } from '@/core/i18n/subscribeToMinutes';
import { formatMomentTime } from './formatMomentTime';

/** Returns how long ago something happened. The text updates every minute. */
export function useTimeAgo(
  time: number,
  format: (time: number) => string = formatMomentTime,
): string {
  const getText = () => format(time);
  return useSyncExternalStore(subscribeToMinutes, getText, getText);
}
