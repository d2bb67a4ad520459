import type { LocalMessage } from '@/model';
import { calculateMessageDelays } from '../delivery/messageDelays';
import { undisplayedMessageIds } from '../delivery/undisplayedMessageIds';

/** A reply whose messages are being displayed one after another. */
export interface ReplyBeingDisplayed {
  /** All messages of the reply, including those that have already been displayed. */
  readonly messages: readonly LocalMessage[];
  readonly show: (message: LocalMessage) => void;
}

interface ScheduledDisplay extends ReplyBeingDisplayed {
  readonly timers: readonly ReturnType<typeof setTimeout>[];
  /**
   * When the last message appears, as a `performance.now()` timestamp. With `Date.now()`, a change
   * of the device's clock could delay the next reply by hours.
   */
  readonly endsAt: number;
}

/**
 * Shows the messages of a chat's replies one after another, with simulated typing delays. If
 * several replies arrive at the same time, shows them in the order of their arrival.
 */
export class ReplyDisplayQueue {
  /** The replies that are being displayed, by the id of the attempt that has fetched them. */
  private readonly displays = new Map<string, ScheduledDisplay>();
  /** The messages that `hide` has hidden, by the id of the attempt. */
  private readonly hiddenMessages = new Map<string, readonly LocalMessage[]>();

  get attemptIds(): string[] {
    return [...this.displays.keys()];
  }

  get(attemptId: string): ReplyBeingDisplayed | undefined {
    return this.displays.get(attemptId);
  }

  /**
   * Hides the messages of a reply until they are displayed one by one, or until `stop` is called.
   * Otherwise, a chat that reads the database would show all of them at once.
   */
  hide(attemptId: string, messages: readonly LocalMessage[]): void {
    this.hiddenMessages.set(attemptId, messages);
    messages.forEach(({ id }) => undisplayedMessageIds.add(id));
  }

  /**
   * Calls `show` for each message after its delay, and then `onEnd`. `stop` cancels all these
   * calls.
   */
  start(
    attemptId: string,
    messages: readonly LocalMessage[],
    show: (message: LocalMessage) => void,
    onEnd: () => void,
  ): void {
    if (messages.length === 0) {
      onEnd();
      return;
    }
    // If other replies' messages are still appearing, wait for the last of them. Otherwise the
    // messages of these replies would be mixed.
    const now = performance.now();
    const startsAt = Math.max(now, ...[...this.displays.values()].map(({ endsAt }) => endsAt));
    const wait = startsAt - now;
    const delays = calculateMessageDelays(messages, { followsOtherReply: wait > 0 });

    const showMessage = (message: LocalMessage, position: number) => {
      const isLast = position === messages.length - 1;
      try {
        show(message);
      } finally {
        // Call `onEnd` even if `show` has failed. Otherwise, the role would seem to be typing
        // forever.
        if (isLast) {
          this.stop(attemptId);
          onEnd();
        }
      }
    };
    const timers = messages.map((message, position) =>
      setTimeout(showMessage, wait + delays[position]!, message, position),
    );
    this.displays.set(attemptId, { messages, show, timers, endsAt: startsAt + delays.at(-1)! });
  }

  /**
   * Cancels the timers of a reply's remaining messages. The chat can show these messages when it
   * next reads the database.
   */
  stop(attemptId: string): void {
    this.displays.get(attemptId)?.timers.forEach(clearTimeout);
    this.displays.delete(attemptId);
    this.hiddenMessages.get(attemptId)?.forEach(({ id }) => undisplayedMessageIds.delete(id));
    this.hiddenMessages.delete(attemptId);
  }
}
