/**
 * Functions that `core` calls when the app restarts itself. `core` cannot import the database, so
 * `src/store/db/connection.ts` sets these functions.
 */
interface DatabaseCloseAndReopenHandlers {
  /**
   * Closes the database, and resolves when that is done. The database stays closed until `reopen`
   * is called.
   */
  close(): Promise<void>;
  /** Allows the database to be opened again. Called if the app fails to restart. */
  reopen(): void;
}

/**
 * Functions that close and reopen the message database when the app restarts. Empty until the code
 * of the database is loaded.
 */
export const databaseCloseAndReopenHandlers: Partial<DatabaseCloseAndReopenHandlers> = {};

export function setDatabaseCloseAndReopenHandlers(handlers: DatabaseCloseAndReopenHandlers): void {
  Object.assign(databaseCloseAndReopenHandlers, handlers);
}
