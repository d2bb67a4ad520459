/**
 * Functions that close the message database before the app restarts itself, and allow it to be
 * opened again if the restart fails. The message database sets them.
 */
interface DatabaseRestartHandlers {
  /**
   * Closes the database, and resolves when that is done. The database stays closed until `reopen`
   * is called.
   */
  close(): Promise<void>;
  /** Allows the database to be opened again, because the restart has failed. */
  reopen(): void;
}

/** Empty until the message database is loaded. Before that, there is nothing to close. */
export const databaseRestartHandlers: Partial<DatabaseRestartHandlers> = {};

export function setDatabaseRestartHandlers(handlers: DatabaseRestartHandlers): void {
  Object.assign(databaseRestartHandlers, handlers);
}
