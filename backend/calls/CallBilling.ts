import type { BackendContext } from '../context';
import { chargeCallMinute, getRemainingCallMinutes } from '../economy/callMinutes';

const MINUTE_MS = 60_000;

/**
 * Counts the minutes of a call by this server's clock. Each minute is charged once, when it begins.
 */
export class CallBilling {
  private startedAt?: number;
  private chargedMinutes = 0;
  /** Whether the user had a minute left to pay for the current minute of the call. */
  private hasMinute = false;

  constructor(
    private readonly context: BackendContext,
    private readonly userId: string,
  ) {}

  start(): void {
    this.startedAt ??= this.context.now();
    this.chargeMinutes();
  }

  /**
   * Charges all minutes that have begun, and returns how many minutes the user can still talk. The
   * current minute is already paid, but also counts, because the user can still use the rest of it.
   */
  chargeMinutes(): number {
    const { context, userId, startedAt } = this;
    if (startedAt !== undefined) {
      const begunMinutes = Math.floor((context.now() - startedAt) / MINUTE_MS) + 1;
      context.db.transaction(() => {
        while (this.chargedMinutes < begunMinutes) {
          this.hasMinute = chargeCallMinute(
            context,
            userId,
            startedAt + this.chargedMinutes * MINUTE_MS,
          );
          // Skip minutes that the user could not pay for. Otherwise, these minutes would be charged
          // as soon as the user buys new ones.
          this.chargedMinutes = this.hasMinute ? this.chargedMinutes + 1 : begunMinutes;
        }
      })();
    }
    return getRemainingCallMinutes(context, userId) + Number(this.hasMinute);
  }
}
