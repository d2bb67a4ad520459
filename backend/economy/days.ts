/** The day of a time, as this machine's calendar has it. */
export const dayOf = (time: number): string => new Date(time).toLocaleDateString('sv');

/** The midnight with which the day of a time ends. */
export const endOfDay = (time: number): number => new Date(time).setHours(24, 0, 0, 0);
