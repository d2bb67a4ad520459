/** What must happen before the app restarts itself. */
interface RestartHandlers {
  /**
   * Closes the database. Resolves when that is done. It cannot be opened again without `reopen`.
   */
  close(): Promise<void>;
  /** Allows the database to be opened again, because the restart has failed. */
  reopen(): void;
}

/** Empty until the message database is loaded, which sets the handlers. */
export const restartHandlers: Partial<RestartHandlers> = {};

export function setRestartHandlers(handlers: RestartHandlers): void {
  Object.assign(restartHandlers, handlers);
}
