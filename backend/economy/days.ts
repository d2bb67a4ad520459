/** Returns the date in this machine's time zone, such as "2026-01-31". */
export const toDateString = (time: number): string => new Date(time).toLocaleDateString('sv');

/** Returns the midnight at which the day ends. */
export const getEndOfDay = (time: number): number => new Date(time).setHours(24, 0, 0, 0);
