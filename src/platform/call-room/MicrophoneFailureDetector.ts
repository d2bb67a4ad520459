/** How often to check that the microphone still works. */
export const MICROPHONE_CHECK_INTERVAL_MS = 250;
/**
 * If the microphone sends no samples for this long, its stream is broken. A working microphone
 * sends zeros in a quiet room.
 */
const STREAM_TIMEOUT_MS = 1000;
/**
 * The minimum time between two restarts of the microphone. Each restart also interrupts the role's
 * voice.
 */
const RESTART_INTERVAL_MS = 3000;
/** A stream that has worked for this long counts as stable. */
const MIN_STABLE_STREAM_MS = 10_000;
/** Give up after the microphone's stream has broken this many times in a row. */
const MAX_BROKEN_STREAMS = 3;
/**
 * Give up after this many failed restarts in a row. Restarts fail during a phone call, because it
 * uses the microphone. This many restarts take about a minute, which is longer than most phone
 * calls.
 */
const MAX_FAILED_RESTARTS = 20;

/** Decides from the arriving samples when the microphone must be restarted. */
export class MicrophoneFailureDetector {
  /** The time since the microphone last delivered samples. */
  private silentForMs = 0;
  /** The time since the last attempt to restart the microphone. */
  private sinceRestartMs = 0;
  /**
   * How many microphone streams have broken in a row. If a stream breaks after it has worked for at
   * least `MIN_STABLE_STREAM_MS`, the count restarts at 1.
   */
  private brokenStreams = 0;
  /** How many restarts have failed since the last successful one. */
  private failedRestarts = 0;

  recordSound(): void {
    this.silentForMs = 0;
  }

  recordRestart({ hasFailed }: { hasFailed: boolean }): void {
    this.failedRestarts = hasFailed ? this.failedRestarts + 1 : 0;
    this.sinceRestartMs = 0;
  }

  /** Call this every `MICROPHONE_CHECK_INTERVAL_MS`: each call adds this time to the counters. */
  check({ isOpen }: { isOpen: boolean }): 'wait' | 'restart' | 'giveUp' {
    this.silentForMs += MICROPHONE_CHECK_INTERVAL_MS;
    this.sinceRestartMs += MICROPHONE_CHECK_INTERVAL_MS;
    const isBroken = this.silentForMs >= STREAM_TIMEOUT_MS;
    if (!isBroken || this.sinceRestartMs < RESTART_INTERVAL_MS) return 'wait';

    const wasStable = this.sinceRestartMs >= MIN_STABLE_STREAM_MS;
    if (isOpen) this.brokenStreams = wasStable ? 1 : this.brokenStreams + 1;
    const shouldGiveUp =
      this.brokenStreams >= MAX_BROKEN_STREAMS || this.failedRestarts >= MAX_FAILED_RESTARTS;
    return shouldGiveUp ? 'giveUp' : 'restart';
  }
}
