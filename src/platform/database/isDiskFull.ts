/**
 * Whether an I/O error was caused by a full disk. Always false on phones, where SQLite reports a full
 * disk as an error of its own.
 */
export const isDiskFull = (): Promise<boolean> => Promise.resolve(false);
