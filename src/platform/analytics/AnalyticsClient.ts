import { AppState } from 'react-native';
import { device } from '../device';
import { createId } from '../ids';
import { keyValueStore } from '../storage';
import { deliver, type AnalyticsRecord } from './deliver';

const ANONYMOUS_ID_KEY = 'analytics_anonymous_id';
const BATCH_SIZE = 20;
const MOST_WAITING = 500;
const WAIT_MS = 5000;

function readAnonymousId(): string {
  const known = keyValueStore.getItem(ANONYMOUS_ID_KEY);
  if (known) return known;
  const id = createId();
  try {
    keyValueStore.setItem(ANONYMOUS_ID_KEY, id);
  } catch {
    // Without room it serves for this run.
  }
  return id;
}

/**
 * The client of the analytics service. It speaks the service's own collection format, in small
 * batches. Events before the start wait for it.
 */
export class AnalyticsClient {
  /** Null until the start, empty when nothing is to be sent. */
  private address: string | null = null;
  private waiting: AnalyticsRecord[] = [];
  private timer: ReturnType<typeof setTimeout> | undefined;
  private isSending = false;
  private anonymousId = '';
  private userId = '';
  private openedAt = 0;

  /** Without an address nothing is ever sent. */
  start(address: string): void {
    this.address = address;
    if (!address) {
      this.waiting = [];
      return;
    }
    this.open();
    AppState.addEventListener('change', (state) => {
      if (state === 'active' && !this.openedAt) this.open();
      if (state === 'background') this.close();
    });
  }

  login(id: string): void {
    if (id === this.userId) return;
    this.userId = id;
    this.add({ type: 'track_signup', event: '$SignUp', properties: {} });
  }

  track(event: string, properties: Record<string, unknown>): void {
    this.add({
      type: 'track',
      event,
      properties: { $os: device.osName, $os_version: device.osVersion, ...properties },
    });
  }

  private open(): void {
    this.openedAt = Date.now();
    this.track('$AppStart', {});
  }

  private close(): void {
    if (!this.openedAt) return;
    this.track('$AppEnd', { event_duration: (Date.now() - this.openedAt) / 1000 });
    this.openedAt = 0;
    void this.flush({ isClosing: true });
  }

  private add(record: Pick<AnalyticsRecord, 'type' | 'event' | 'properties'>): void {
    if (this.address === '') return;
    this.anonymousId ||= readAnonymousId();
    const { anonymousId } = this;
    this.waiting.push({
      ...record,
      time: Date.now(),
      distinct_id: this.userId || anonymousId,
      anonymous_id: anonymousId,
      ...(this.userId && { login_id: this.userId }),
      ...(record.type === 'track_signup' && { original_id: anonymousId }),
      lib: { $lib: 'js', $lib_method: 'code', $lib_version: '1.0.0' },
    });
    this.waiting = this.waiting.slice(-MOST_WAITING);
    this.schedule();
  }

  private schedule(): void {
    if (!this.address || this.timer || this.waiting.length === 0) return;
    this.timer = setTimeout(() => void this.flush(), WAIT_MS);
  }

  /** What could not be delivered goes out with the next event. */
  private async flush({ isClosing = false } = {}): Promise<void> {
    clearTimeout(this.timer);
    this.timer = undefined;
    if (!this.address || this.isSending || this.waiting.length === 0) return;
    this.isSending = true;
    const batch = this.waiting.slice(0, BATCH_SIZE);
    const isDelivered = await deliver(this.address, batch, isClosing);
    this.isSending = false;
    if (!isDelivered) return;
    this.waiting = this.waiting.filter((record) => !batch.includes(record));
    this.schedule();
  }
}
