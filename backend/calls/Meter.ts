import type { Context } from '../context';
import { countCallMinutes, takeCallMinute } from '../economy/callMinutes';

const minuteMs = 60_000;

/** Counts the minutes of a call by this server's clock. Each is taken once, as it begins. */
export class Meter {
  private startedAt?: number;
  private counted = 0;
  /** Whether the minute under way was the user's to use. */
  private isPaid = false;

  constructor(
    private readonly context: Context,
    private readonly userId: string,
  ) {}

  start(): void {
    this.startedAt ??= this.context.now();
    this.count();
  }

  /** Takes what has begun, and gives the minutes left with the one under way. */
  count(): number {
    const { context, userId, startedAt } = this;
    if (startedAt !== undefined) {
      const begun = Math.floor((context.now() - startedAt) / minuteMs) + 1;
      context.db.transaction(() => {
        while (this.counted < begun) {
          this.isPaid = takeCallMinute(context, userId, startedAt + this.counted * minuteMs);
          // What a call lasts beyond the minutes is not taken from those that come later.
          this.counted = this.isPaid ? this.counted + 1 : begun;
        }
      })();
    }
    return countCallMinutes(context, userId) + Number(this.isPaid);
  }
}
