import { AppState } from 'react-native';
import { deviceInfo } from '../device';
import { createId } from '../ids';
import { keyValueStore } from '../storage';
import { AnalyticsQueue } from './AnalyticsQueue';
import type { AnalyticsRecord } from './sendAnalyticsRecords';

const ANONYMOUS_ID_KEY = 'analytics_anonymous_id';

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

export class AnalyticsClient {
  /** Undefined if this build has no analytics service, so events are dropped. */
  private queue: AnalyticsQueue | undefined = new AnalyticsQueue();
  private anonymousId = '';
  private userId = '';
  /** When the app was last opened, or 0 while it is in the background. */
  private openedAt = 0;

  /** Starts to send events. Pass "" to drop all events. Call this only once. */
  start(url: string): void {
    if (!url) {
      this.queue = undefined;
      return;
    }
    this.queue?.start(url);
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
    this.queue?.sendNewestBeforeAppEnds();
  }

  private add(record: Pick<AnalyticsRecord, 'type' | 'event' | 'properties'>): void {
    if (!this.queue) return;
    this.anonymousId ||= getAnonymousId();
    const { anonymousId, userId } = this;
    this.queue.add({
      ...record,
      time: Date.now(),
      distinct_id: userId || anonymousId,
      anonymous_id: anonymousId,
      login_id: userId || undefined,
      original_id: record.type === 'track_signup' ? anonymousId : undefined,
      lib: { $lib: 'js', $lib_method: 'code', $lib_version: '1.0.0' },
    });
  }
}
