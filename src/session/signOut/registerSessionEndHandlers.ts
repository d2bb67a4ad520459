/**
 * Functions that end the work of feature folders when the session ends. The features register them
 * at start-up, because this folder must not import from feature folders. All functions are
 * registered in one call, so that the type check finds a missing one.
 */
interface SessionEndHandlers {
  /** Deletes the bubble styles that earlier app versions stored. */
  deleteBubbleStyles(): void;
  /** Stops the timer for messages that roles send of their own accord. */
  stopBackgroundMessages(): void;
  /**
   * Cancels the messages that roles would still send after the user has blocked them. Without
   * `chatId`, cancels those of all chats.
   */
  cancelBlockedFlows(chatId?: string): void;
  /** Deletes the local image of the moment that the user has not posted yet. */
  deleteDraftImage(): void;
  /** Deletes the local copy of the last posted moment. Only called if the account is deleted. */
  deleteLastPost(): void;
  /**
   * Deletes the records of calls that the roles' memories do not contain yet. Only called if the
   * account is deleted.
   */
  deletePendingCalls(userId: string): void;
  /** Deletes gift orders whose outcome is unknown. Only called if the account is deleted. */
  deleteGiftOrders(userId: string): void;
}

/**
 * Empty until the features have registered their functions. Before that, the features have no work
 * to end.
 */
export const sessionEndHandlers: Partial<SessionEndHandlers> = {};

/** Registers the functions that `clearSessionData` calls when a session ends. */
export function registerSessionEndHandlers(handlers: SessionEndHandlers): void {
  Object.assign(sessionEndHandlers, handlers);
}
