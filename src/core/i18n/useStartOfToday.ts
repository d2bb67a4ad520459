import { useSyncExternalStore } from 'react';
import { getServerTime } from '../api/serverTime';
import { subscribeToMinuteChanges } from './subscribeToMinuteChanges';

const getStartOfToday = (): number => new Date(getServerTime()).setHours(0, 0, 0, 0);

/**
 * Returns the time at which the current day began. The date comes from the server's clock, and
 * midnight from the device's time zone. Re-renders the component when the next day begins.
 */
export const useStartOfToday = (): number =>
  useSyncExternalStore(subscribeToMinuteChanges, getStartOfToday, getStartOfToday);
