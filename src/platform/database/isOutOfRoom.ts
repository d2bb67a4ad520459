/** After an I/O error: whether there was no room. On phones SQLite itself tells that apart. */
export const isOutOfRoom = (): Promise<boolean> => Promise.resolve(false);
