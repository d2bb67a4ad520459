import { useSyncExternalStore } from 'react';
import { subscribeToMinuteChanges } from '@/core/i18n/subscribeToMinuteChanges';
import { formatMomentTime } from './formatMomentTime';

/** Returns a text such as "5 minutes ago", and updates it every minute. */
export function useTimeAgo(
  time: number,
  format: (time: number) => string = formatMomentTime,
): string {
  const getText = () => format(time);
  return useSyncExternalStore(subscribeToMinuteChanges, getText, getText);
}
