import type { LocalMessage } from '@/model';
import { calculateMessageDelays } from '../delivery/messageDelays';

/** A reply whose messages are appearing one after another. */
interface ReplyDisplay {
  messages: LocalMessage[];
  show: (message: LocalMessage) => void;
  timers: ReturnType<typeof setTimeout>[];
}

/**
 * Shows the messages of a chat's replies one after another, as if the role typed them. If several
 * replies arrive at the same time, they appear in the order of their arrival.
 */
export class ReplyDisplays {
  /** By the id of the run that has got the reply. */
  private readonly displays = new Map<string, ReplyDisplay>();
  /** The time at which the last of the waiting messages will have appeared. */
  private endsAt = 0;

  get runIds(): string[] {
    return [...this.displays.keys()];
  }

  get(runId: string): ReplyDisplay | undefined {
    return this.displays.get(runId);
  }

  /** Calls `show` for each message when it has to appear, and `onEnd` after the last message. */
  start(
    runId: string,
    messages: LocalMessage[],
    show: (message: LocalMessage) => void,
    onEnd: () => void,
  ): void {
    // Messages of other replies may still be appearing. Show these messages afterwards, so that the
    // order is the same as in the database.
    const wait = Math.max(0, this.endsAt - Date.now());
    // The first message of a list has no typing delay. If other messages are still appearing, add a
    // message in front, so that all messages of this reply have a delay.
    const previous = wait > 0 ? messages.slice(0, 1) : [];
    const delays = calculateMessageDelays([...previous, ...messages])
      .slice(previous.length)
      .map((delay) => wait + delay);
    this.endsAt = Date.now() + (delays.at(-1) ?? 0);

    const timers = messages.map((message, position) => {
      const isLast = position === messages.length - 1;
      const showMessage = () => {
        show(message);
        if (isLast) onEnd();
      };
      return setTimeout(showMessage, delays[position]);
    });
    this.displays.set(runId, { messages, show, timers });
  }

  /** Ends a display. Messages that have not appeared yet are not shown. */
  stop(runId: string): void {
    this.displays.get(runId)?.timers.forEach(clearTimeout);
    this.displays.delete(runId);
    if (this.displays.size === 0) this.endsAt = 0;
  }
}
