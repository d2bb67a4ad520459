/** Work of higher rooms that has to end with its session. */
interface UpstairsWork {
  /** Forgets the bubble styles that earlier versions kept. */
  forgetBubbleStyles(): void;
  /** Stops the timer by which roles write first. */
  stopBackgroundMessages(): void;
  /** Ends what blocked roles go on writing, in one chat or in all of them. */
  cancelBlockedFlows(chatId?: string): void;
}

export const upstairs: Partial<UpstairsWork> = {};

/** Each owner names its part at start-up; the clean-up calls it in its turn. */
export function endWithSession(work: Partial<UpstairsWork>): void {
  Object.assign(upstairs, work);
}
