import { useSyncExternalStore } from 'react';
import { followMinutes } from '@/core/i18n/followMinutes';
import { formatMomentTime } from './formatMomentTime';

/** How long ago something happened, which stays true while it is shown. */
export function useTimeAgo(
  time: number,
  format: (time: number) => string = formatMomentTime,
): string {
  const read = () => format(time);
  return useSyncExternalStore(followMinutes, read, read);
}
