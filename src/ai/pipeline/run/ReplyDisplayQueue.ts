import type { LocalMessage } from '@/model';
import { calculateMessageDelays } from '../delivery/messageDelays';

/** A reply whose messages are being displayed one after another. */
export interface ReplyBeingDisplayed {
  /** All messages of the reply, including those that have already been displayed. */
  readonly messages: readonly LocalMessage[];
  readonly show: (message: LocalMessage) => void;
}

interface ReplyBeingDisplayedWithTimers extends ReplyBeingDisplayed {
  readonly timers: readonly ReturnType<typeof setTimeout>[];
}

/**
 * Shows the messages of a chat's replies one after another, with simulated typing delays. If
 * several replies arrive at the same time, shows them in the order of their arrival.
 */
export class ReplyDisplayQueue {
  /** The replies that are being displayed, by the id of the attempt that has fetched them. */
  private readonly displays = new Map<string, ReplyBeingDisplayedWithTimers>();
  /**
   * When the last message of all current replies will be displayed, as a time of
   * `performance.now()`. With `Date.now()`, a change of the device's clock could delay the next
   * reply by hours.
   */
  private endsAt = 0;

  get attemptIds(): string[] {
    return [...this.displays.keys()];
  }

  get(attemptId: string): ReplyBeingDisplayed | undefined {
    return this.displays.get(attemptId);
  }

  /**
   * Calls `show` for each message after its delay, and then `onEnd`. `stop` cancels all these
   * calls. `messages` must not be empty. Otherwise, `onEnd` is never called.
   */
  start(
    attemptId: string,
    messages: readonly LocalMessage[],
    show: (message: LocalMessage) => void,
    onEnd: () => void,
  ): void {
    // If another reply's messages are still appearing, wait for the last of them. Otherwise the
    // messages of both replies would be mixed.
    const wait = Math.max(0, this.endsAt - performance.now());
    const delays = calculateMessageDelays(messages, { followsOtherReply: wait > 0 });
    this.endsAt = performance.now() + wait + (delays.at(-1) ?? 0);

    const showMessage = (message: LocalMessage, position: number) => {
      const isLast = position === messages.length - 1;
      try {
        show(message);
      } finally {
        // End the display even if `show` has failed, or the role would seem to be typing forever.
        if (isLast) {
          this.stop(attemptId);
          onEnd();
        }
      }
    };
    const timers = messages.map((message, position) =>
      setTimeout(showMessage, wait + delays[position]!, message, position),
    );
    this.displays.set(attemptId, { messages, show, timers });
  }

  /** Ends the display of a reply. The messages that are not visible yet are not shown any more. */
  stop(attemptId: string): void {
    this.displays.get(attemptId)?.timers.forEach(clearTimeout);
    this.displays.delete(attemptId);
    if (this.displays.size === 0) this.endsAt = 0;
  }
}
