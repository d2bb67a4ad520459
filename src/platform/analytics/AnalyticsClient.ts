import { AppState } from 'react-native';
import { deviceInfo } from '../device';
import { createId } from '../ids';
import { keyValueStore } from '../storage';
import { sendAnalyticsRecords, type AnalyticsRecord } from './sendAnalyticsRecords';

const ANONYMOUS_ID_KEY = 'analytics_anonymous_id';
const BATCH_SIZE = 20;
/**
 * The maximum number of events that wait for the service. If the service is unreachable, the oldest
 * events are dropped.
 */
const MAX_PENDING_EVENTS = 500;
const SEND_DELAY_MS = 5000;

function getAnonymousId(): string {
  const storedId = keyValueStore.getItem(ANONYMOUS_ID_KEY);
  if (storedId) return storedId;
  const id = createId();
  try {
    keyValueStore.setItem(ANONYMOUS_ID_KEY, id);
  } catch {
    // The storage is full, so this id is only valid until the app restarts.
  }
  return id;
}

/**
 * Sends events to the analytics service in batches. Pending events are only in memory, so the app
 * loses them if it is closed before they are sent.
 */
export class AnalyticsClient {
  /**
   * In the state "notStarted", events are kept until `start` is called. The state "off" means that
   * this build has no analytics service, so events are dropped.
   */
  private service: { state: 'notStarted' | 'off' } | { state: 'on'; url: string } = {
    state: 'notStarted',
  };
  /** The events that the service has not accepted yet, oldest first. */
  private pending: AnalyticsRecord[] = [];
  /** The pending events that are being sent. */
  private readonly inFlight = new Set<AnalyticsRecord>();
  private sendTimer: ReturnType<typeof setTimeout> | undefined;
  private anonymousId = '';
  private userId = '';
  /** When the app was last opened, or 0 while it is in the background. */
  private openedAt = 0;

  /** Starts to send events. Pass "" to drop all events. Call this only once. */
  start(url: string): void {
    if (!url) {
      this.service = { state: 'off' };
      this.pending = [];
      return;
    }
    this.service = { state: 'on', url };
    this.trackAppStart();
    AppState.addEventListener('change', (state) => {
      if (state === 'active' && !this.openedAt) this.trackAppStart();
      if (state === 'background') this.trackAppEnd();
    });
  }

  /**
   * Links all later events to a user. This also applies to events after a sign-out, until another
   * user signs in.
   */
  login(id: string): void {
    if (id === this.userId) return;
    this.userId = id;
    this.add({ type: 'track_signup', event: '$SignUp', properties: {} });
  }

  track(event: string, properties: Record<string, unknown>): void {
    this.add({
      type: 'track',
      event,
      properties: { $os: deviceInfo.osName, $os_version: deviceInfo.osVersion, ...properties },
    });
  }

  private trackAppStart(): void {
    this.openedAt = Date.now();
    this.track('$AppStart', {});
  }

  private trackAppEnd(): void {
    if (!this.openedAt) return;
    this.track('$AppEnd', { event_duration: (Date.now() - this.openedAt) / 1000 });
    this.openedAt = 0;
    // The system may end the app soon, so send the newest events now, even if another batch is in
    // flight.
    const unsent = this.pending.filter((record) => !this.inFlight.has(record));
    void this.send(unsent.slice(-BATCH_SIZE), { isClosing: true });
  }

  private add(record: Pick<AnalyticsRecord, 'type' | 'event' | 'properties'>): void {
    if (this.service.state === 'off') return;
    this.anonymousId ||= getAnonymousId();
    const { anonymousId, userId } = this;
    this.pending.push({
      ...record,
      time: Date.now(),
      distinct_id: userId || anonymousId,
      anonymous_id: anonymousId,
      login_id: userId || undefined,
      original_id: record.type === 'track_signup' ? anonymousId : undefined,
      lib: { $lib: 'js', $lib_method: 'code', $lib_version: '1.0.0' },
    });
    this.pending = this.pending.slice(-MAX_PENDING_EVENTS);
    this.scheduleSending();
  }

  private scheduleSending(): void {
    if (this.service.state !== 'on' || this.sendTimer || this.pending.length === 0) return;
    this.sendTimer = setTimeout(() => {
      this.sendTimer = undefined;
      // If a batch is in flight, `send` schedules the next batch after a success.
      if (this.inFlight.size > 0) return;
      void this.send(this.pending.slice(0, BATCH_SIZE), { isClosing: false });
    }, SEND_DELAY_MS);
  }

  /**
   * Sends pending events. If that fails, they stay pending, and are sent again after the next event
   * is added. Never rejects.
   */
  private async send(batch: AnalyticsRecord[], options: { isClosing: boolean }): Promise<void> {
    clearTimeout(this.sendTimer);
    this.sendTimer = undefined;
    if (this.service.state !== 'on' || batch.length === 0) return;
    batch.forEach((record) => this.inFlight.add(record));
    const canDelete = await sendAnalyticsRecords(this.service.url, batch, options);
    batch.forEach((record) => this.inFlight.delete(record));
    if (!canDelete) return;
    this.pending = this.pending.filter((record) => !batch.includes(record));
    this.scheduleSending();
  }
}
