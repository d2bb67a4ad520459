/**
 * Handlers of feature folders for the end of a session. This folder must not import from them, so
 * they register here. Start-up registers all handlers in one call, so the type check finds a
 * missing one.
 */
interface SessionEndHandlers {
  /** Deletes the bubble styles that earlier app versions stored. */
  deleteBubbleStyles(): void;
  /** Stops the timer that lets roles write first. */
  stopBackgroundMessages(): void;
  /** Cancels the messages that blocked roles are still writing, in one chat or in all chats. */
  cancelBlockedFlows(chatId?: string): void;
  /** Deletes the image of a moment that was never posted. */
  deleteDraftImage(): void;
  /** Deletes the local copy of the last posted moment. Only called if the account is deleted. */
  deleteLastPost(): void;
  /**
   * Deletes the calls that roles have not remembered yet. Only called if the account is deleted.
   */
  deletePendingCalls(userId: string): void;
  /** Deletes gift orders without a known result. Only called if the account is deleted. */
  deleteGiftOrders(userId: string): void;
}

/** Empty until start-up has registered the handlers. Until then there is no such work to end. */
export const sessionEndHandlers: Partial<SessionEndHandlers> = {};

/** Registers the handlers. The clean-up of a session calls them in a fixed order. */
export function registerSessionEndHandlers(handlers: SessionEndHandlers): void {
  Object.assign(sessionEndHandlers, handlers);
}
