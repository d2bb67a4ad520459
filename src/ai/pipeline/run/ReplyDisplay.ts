import type { LocalMessage } from '@/model';
import { isRedPacket } from '../delivery/isRedPacket';
import { calculateMessageDelays } from '../delivery/messageDelays';
import { undisplayedMessageIds } from '../delivery/undisplayedMessageIds';

type ShowMessage = (message: LocalMessage) => void;

/**
 * Shows the messages of one reply one after another, as if the role were typing them. Chats that
 * read the database leave out the messages until they appear or `stop` is called.
 */
export class ReplyDisplay {
  private show?: ShowMessage;
  private timers: ReturnType<typeof setTimeout>[] = [];
  /**
   * When the last message appears, as a `performance.now()` timestamp. With `Date.now()`, a change
   * of the device's clock could delay the next reply by hours.
   */
  endsAt = 0;

  constructor(private readonly messages: readonly LocalMessage[]) {
    messages.forEach(({ id }) => undisplayedMessageIds.add(id));
  }

  get isRunning(): boolean {
    return this.timers.length > 0;
  }

  /** All messages of the reply, or an empty list before the display starts. */
  get displayedMessages(): readonly LocalMessage[] {
    return this.show ? this.messages : [];
  }

  /** Shows all messages immediately. */
  showAll(show: ShowMessage): void {
    this.show = show;
    this.messages.forEach((message) => this.reveal(message));
  }

  /**
   * Shows each message after its typing delay, and then calls `onEnd`. Begins at the time
   * `startsAt`, when the messages of earlier replies have appeared.
   */
  start(show: ShowMessage, startsAt: number, onEnd: () => void): void {
    this.show = show;
    const now = performance.now();
    const wait = Math.max(0, startsAt - now);
    const delays = calculateMessageDelays(this.messages, { followsOtherReply: wait > 0 });
    const lastMessage = this.messages.at(-1);
    const revealAndEnd = (message: LocalMessage) => {
      try {
        this.reveal(message);
      } finally {
        // Call `onEnd` even if `show` has failed. Otherwise, the role would seem to be typing
        // forever.
        if (message === lastMessage) onEnd();
      }
    };
    this.timers = this.messages.map((message, position) =>
      setTimeout(revealAndEnd, wait + delays[position]!, message),
    );
    this.endsAt = now + wait + (delays.at(-1) ?? 0);
  }

  /** Shows the red packets (gifts of money) that have not appeared yet. */
  showRedPackets(): void {
    this.displayedMessages
      .filter((message) => undisplayedMessageIds.has(message.id) && isRedPacket(message))
      .forEach((message) => this.reveal(message));
  }

  /** Cancels the remaining messages. The chat shows them when it next reads the database. */
  stop(): void {
    this.timers.forEach(clearTimeout);
    this.timers = [];
    this.endsAt = 0;
    this.messages.forEach(({ id }) => undisplayedMessageIds.delete(id));
  }

  private reveal(message: LocalMessage): void {
    undisplayedMessageIds.delete(message.id);
    this.show?.(message);
  }
}
