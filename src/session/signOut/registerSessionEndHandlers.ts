/**
 * Functions of feature folders, which this folder must not import. All functions are registered in
 * one call, so that the type check finds a missing function.
 */
interface SessionEndHandlers {
  /** Deletes the bubble styles that earlier app versions stored. */
  deleteBubbleStyles(): void;
  /** Stops the timer for messages that roles send of their own accord. */
  stopBackgroundMessages(): void;
  /** Stops the messages in which a role reacts to being blocked by the user. */
  cancelMessagesFromBlockedRole(chatId: string): void;
  cancelMessagesFromAllBlockedRoles(): void;
  /** Deletes the local image of the moment that the user has not posted yet. */
  deleteDraftImage(): void;
  /** Deletes the local copy of the last posted moment. Only called if the account is deleted. */
  deleteLastPost(): void;
  /**
   * Deletes the list of calls whose summaries are not in the roles' memories yet. Only called if
   * the account is deleted.
   */
  deletePendingCalls(userId: string): void;
  /** Deletes gift orders whose outcome is unknown. Only called if the account is deleted. */
  deleteGiftOrders(userId: string): void;
}

/**
 * Functions of other features that must run when a session ends, for example at a sign-out. Empty
 * until `registerSessionEndHandlers` is called.
 */
export const sessionEndHandlers: Partial<SessionEndHandlers> = {};

/** Registers the functions that `deleteStoredAndCachedData` calls when a session ends. */
export function registerSessionEndHandlers(handlers: SessionEndHandlers): void {
  Object.assign(sessionEndHandlers, handlers);
}
