import { sendAnalyticsRecords, type AnalyticsRecord } from './sendAnalyticsRecords';

const BATCH_SIZE = 20;
/**
 * The maximum number of records that wait for the service. If the service is unreachable, the
 * oldest records are dropped.
 */
const MAX_PENDING_RECORDS = 500;
const SEND_DELAY_MS = 5000;

/**
 * Sends records to the analytics service in batches. If that fails, the records wait until the next
 * record is added. They are only in memory, so the app loses them if it is closed first.
 */
export class AnalyticsQueue {
  /** The URL of the service. Undefined until `start` is called. */
  private url: string | undefined;
  /** The records that the service has not accepted yet, oldest first. */
  private pending: AnalyticsRecord[] = [];
  /** The pending records that are being sent. */
  private readonly inFlight = new Set<AnalyticsRecord>();
  private sendTimer: ReturnType<typeof setTimeout> | undefined;

  start(url: string): void {
    this.url = url;
    this.scheduleNextBatch();
  }

  add(record: AnalyticsRecord): void {
    this.pending = [...this.pending, record].slice(-MAX_PENDING_RECORDS);
    this.scheduleNextBatch();
  }

  /**
   * Sends the newest records now, even while other records are being sent. Call this before the app
   * ends.
   */
  sendNewestBeforeAppEnds(): void {
    const unsent = this.pending.filter((record) => !this.inFlight.has(record));
    void this.send(unsent.slice(-BATCH_SIZE), { isClosing: true });
  }

  private scheduleNextBatch(): void {
    if (!this.url || this.sendTimer || this.pending.length === 0) return;
    this.sendTimer = setTimeout(() => {
      this.sendTimer = undefined;
      // If records are being sent, `send` schedules the next batch after a success.
      if (this.inFlight.size > 0) return;
      void this.send(this.pending.slice(0, BATCH_SIZE), { isClosing: false });
    }, SEND_DELAY_MS);
  }

  /**
   * Sends records. If the service is unavailable, they stay in the queue, in their order. Never
   * rejects.
   */
  private async send(records: AnalyticsRecord[], options: { isClosing: boolean }): Promise<void> {
    clearTimeout(this.sendTimer);
    this.sendTimer = undefined;
    if (!this.url || records.length === 0) return;
    records.forEach((record) => this.inFlight.add(record));
    const canDelete = await sendAnalyticsRecords(this.url, records, options);
    records.forEach((record) => this.inFlight.delete(record));
    if (!canDelete) return;
    this.pending = this.pending.filter((record) => !records.includes(record));
    this.scheduleNextBatch();
  }
}
