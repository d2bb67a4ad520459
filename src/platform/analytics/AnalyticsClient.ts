import { AppState } from 'react-native';
import { device } from '../device';
import { createId } from '../ids';
import { keyValueStore } from '../storage';

const ANONYMOUS_ID_KEY = 'analytics_anonymous_id';
const BATCH_SIZE = 20;
/**
 * The maximum number of events that wait for the service. If the service is unreachable, the oldest
 * events are dropped.
 */
const MAX_PENDING_EVENTS = 500;
const SEND_DELAY_MS = 5000;

/** An event in the format of the analytics service. */
interface AnalyticsRecord {
  type: 'track' | 'track_signup';
  event: string;
  time: number;
  distinct_id: string;
  anonymous_id: string;
  login_id?: string;
  original_id?: string;
  lib: Record<string, string>;
  properties: Record<string, unknown>;
}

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

/** Encodes a text as UTF-8 and then as Base64. `btoa` alone fails for non-Latin characters. */
function toBase64(text: string): string {
  const utf8 = encodeURIComponent(text).replace(/%([0-9A-F]{2})/g, (_, hex: string) =>
    String.fromCharCode(parseInt(hex, 16)),
  );
  return btoa(utf8);
}

/**
 * Sends records, and resolves to whether the caller can delete them. False if the service could not
 * be reached, so that the caller sends the records again. True even if the service rejects the
 * records, because it would reject them again. Never rejects.
 */
async function sendRecords(
  url: string,
  records: AnalyticsRecord[],
  { isClosing }: { isClosing: boolean },
): Promise<boolean> {
  try {
    const response = await fetch(url, {
      method: 'POST',
      headers: { 'Content-Type': 'application/x-www-form-urlencoded' },
      body: `data_list=${encodeURIComponent(toBase64(JSON.stringify(records)))}`,
      // Let the browser complete the request even if the user closes the page.
      keepalive: isClosing,
    });
    return response.status < 500;
  } catch {
    return false;
  }
}

/**
 * Sends events to the analytics service in small batches. Events that are tracked before `start`
 * are sent after it.
 */
export class AnalyticsClient {
  /** The URL of the service. Empty before `start`, and in builds that send no events. */
  private url = '';
  /** Whether this build sends no events, so that all events are dropped. */
  private isDisabled = false;
  private pending: AnalyticsRecord[] = [];
  private sendTimer: ReturnType<typeof setTimeout> | undefined;
  private isSending = false;
  private anonymousId = '';
  private userId = '';
  /** When the app was last opened, or 0 while it is in the background. */
  private openedAt = 0;

  /** Starts to send events. Pass "" to drop all events. Call this only once. */
  start(url: string): void {
    this.url = url;
    if (!url) {
      this.isDisabled = true;
      this.pending = [];
      return;
    }
    this.trackAppStart();
    AppState.addEventListener('change', (state) => {
      if (state === 'active' && !this.openedAt) this.trackAppStart();
      if (state === 'background') this.trackAppEnd();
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

  private trackAppStart(): void {
    this.openedAt = Date.now();
    this.track('$AppStart', {});
  }

  private trackAppEnd(): void {
    if (!this.openedAt) return;
    this.track('$AppEnd', { event_duration: (Date.now() - this.openedAt) / 1000 });
    this.openedAt = 0;
    void this.sendBatch({ isClosing: true });
  }

  private add(record: Pick<AnalyticsRecord, 'type' | 'event' | 'properties'>): void {
    if (this.isDisabled) return;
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
    if (!this.url || this.sendTimer || this.pending.length === 0) return;
    this.sendTimer = setTimeout(() => void this.sendBatch({ isClosing: false }), SEND_DELAY_MS);
  }

  /** Sends the oldest events. If that fails, they stay pending until the next event is added. */
  private async sendBatch({ isClosing }: { isClosing: boolean }): Promise<void> {
    clearTimeout(this.sendTimer);
    this.sendTimer = undefined;
    if (!this.url || this.isSending || this.pending.length === 0) return;
    this.isSending = true;
    const batch = this.pending.slice(0, BATCH_SIZE);
    const isSent = await sendRecords(this.url, batch, { isClosing });
    this.isSending = false;
    if (!isSent) return;
    this.pending = this.pending.filter((record) => !batch.includes(record));
    this.scheduleSending();
  }
}
