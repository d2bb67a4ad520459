/**
 * Whether an I/O error was caused by a full disk. Always false on phones, where SQLite has a
 * separate error for a full disk.
 */
export const isDiskFull = (): Promise<boolean> => Promise.resolve(false);
