/**
 * Work of higher rooms that has to end with its session. Start-up hands over all of it in one call,
 * so a part that is added here and forgotten there does not pass the type check.
 */
interface UpstairsWork {
  /** Forgets the bubble styles that earlier versions kept. */
  forgetBubbleStyles(): void;
  /** Stops the timer by which roles write first. */
  stopBackgroundMessages(): void;
  /** Ends what blocked roles go on writing, in one chat or in all of them. */
  cancelBlockedFlows(chatId?: string): void;
  /** Ends what groups are about to say. */
  endGroupRounds(): void;
  /** Deletes the picture of a moment that was never posted. */
  forgetDraftPicture(): void;
  /** Forgets the copy of the last moment, after the account was deleted. */
  forgetLastPost(): void;
  /** Forgets the calls that the roles of a deleted account have yet to remember. */
  forgetCalls(userId: string): void;
  /** Forgets the gifts that a deleted account may have ordered. */
  forgetGiftOrders(userId: string): void;
}

/** Empty until the rooms are loaded; before that nothing of theirs can run. */
export const upstairs: Partial<UpstairsWork> = {};

/** Called once at start-up; the clean-up of a session calls each part in its turn. */
export function endWithSession(work: UpstairsWork): void {
  Object.assign(upstairs, work);
}
