import { useSyncExternalStore } from 'react';
import { getServerTime } from '../api/serverTime';
import { followMinutes } from './followMinutes';

const readToday = (): number => new Date(getServerTime()).setHours(0, 0, 0, 0);

/** The midnight with which the present day began here, by the server's clock. */
export const useToday = (): number => useSyncExternalStore(followMinutes, readToday, readToday);
