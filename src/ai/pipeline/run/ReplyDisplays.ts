import type { LocalMessage } from '@/model';
import { calculateMessageDelays } from '../delivery/messageDelays';

/** A reply whose messages are being displayed one after another. */
interface ReplyDisplay {
  messages: LocalMessage[];
  show: (message: LocalMessage) => void;
  timers: ReturnType<typeof setTimeout>[];
}

/**
 * Shows the messages of a chat's replies one after another, with simulated typing delays. If
 * several replies arrive at the same time, shows them in the order of their arrival.
 */
export class ReplyDisplays {
  /** The replies that are being displayed, by run id. */
  private readonly displays = new Map<string, ReplyDisplay>();
  /** The time at which the last message of all current replies will be displayed. */
  private endsAt = 0;

  get runIds(): string[] {
    return [...this.displays.keys()];
  }

  get(runId: string): ReplyDisplay | undefined {
    return this.displays.get(runId);
  }

  /** Calls `show` for each message after its delay, and `onEnd` after the last message. */
  start(
    runId: string,
    messages: LocalMessage[],
    show: (message: LocalMessage) => void,
    onEnd: () => void,
  ): void {
    // If another reply is still being displayed, wait for its last message, so that the order on
    // the screen is the same as in the database.
    const wait = Math.max(0, this.endsAt - Date.now());
    // The first message in a list gets no typing delay. If another reply is still being displayed,
    // pass an additional message in front of the list, so that all messages of this reply get a
    // delay.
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

  /** Ends the display of a reply. The remaining messages are not shown. */
  stop(runId: string): void {
    this.displays.get(runId)?.timers.forEach(clearTimeout);
    this.displays.delete(runId);
    if (this.displays.size === 0) this.endsAt = 0;
  }
}
