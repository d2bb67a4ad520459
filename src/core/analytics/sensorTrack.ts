import { analyticsClient } from '@/platform/analytics';
import { createId } from '@/platform/ids';
import { settings } from '@/platform/settings';
import { getUUID } from '../app';
import { logger } from '../diagnostics';
import { STORAGE_KEYS, SyncStorage } from '../state';
import { getCommonProperties } from './commonProperties';
import { getPageName } from './pageNames';
import { flattenGroup, flattenGroups, type PropertyGroup } from './propertyGroups';

/** Groups of properties: `content_info: { id }` is sent as "content_info$$id". */
export interface TrackProperties {
  content_info?: PropertyGroup;
  page_info?: PropertyGroup;
  event_info?: PropertyGroup;
  payment_info?: PropertyGroup;
  app_add_info?: PropertyGroup;
  [name: string]: unknown;
}

const DEBUG_SENSOR_TRACK_LOGS = false as boolean;

/** The app's only door to product analytics. */
export class SensorTrack {
  /** The purchase or spending flow that the user is in. */
  session_id = '';
  create_role_session_id = '';
  /** Whether the last AI completion succeeded. */
  is_activated = SyncStorage.getItem(STORAGE_KEYS.API_IS_VALID) === 'true';
  private pathname = '';
  private prevPathname = '';
  private pageInfo: PropertyGroup = {};
  private isInitialized = false;

  getPathname(): string {
    return getPageName(this.pathname);
  }

  getPrevPathname(): string {
    return getPageName(this.prevPathname);
  }

  setIsApiActivated(value: boolean): void {
    if (value === this.is_activated) return;
    this.is_activated = value;
    SyncStorage.note(STORAGE_KEYS.API_IS_VALID, String(value));
  }

  setPathname(path: string): void {
    this.prevPathname = this.pathname;
    this.pathname = path;
  }

  init(): void {
    if (this.isInitialized) return;
    this.isInitialized = true;
    analyticsClient.start(settings.analyticsUrl);
  }

  /** Ties later events to the user. */
  loginSensors(userId: string): void {
    analyticsClient.login(userId);
  }

  updateSessionId(): string {
    this.session_id = createId();
    return this.session_id;
  }

  clearSessionId(): void {
    this.session_id = '';
  }

  updateCreateRoleSessionId(): string {
    this.create_role_session_id = createId();
    return this.create_role_session_id;
  }

  clearCreateRoleSessionId(): void {
    this.create_role_session_id = '';
  }

  /** What the shown page is about, sent with every event until it is cleared. */
  updatePageInfo(pageInfo: PropertyGroup): void {
    this.pageInfo = pageInfo;
  }

  clearPageInfo(): void {
    this.pageInfo = {};
  }

  track(event: string, properties: TrackProperties = {}): void {
    const record = this.buildRecord(event, properties);
    if (DEBUG_SENSOR_TRACK_LOGS) logger.log('[SensorTrack]', event, record);
    analyticsClient.track(event, record);
  }

  startView(cold?: boolean): void {
    const event = 'app_start_view';
    this.track(event, {
      event_info: { action: 'VIEW', event },
      content_info: { label: cold ? 'cold' : 'warm' },
    });
  }

  pageView(properties?: TrackProperties): void {
    this.view('app_screen_view', properties);
  }

  view(event: string, properties: TrackProperties = {}): void {
    this.track(event, {
      ...properties,
      event_info: { action: 'VIEW', event, ...properties.event_info },
    });
  }

  click(event: string, properties: TrackProperties = {}): void {
    this.track(event, {
      ...properties,
      event_info: { action: 'CLICK', event, ...properties.event_info },
    });
  }

  /** Defaults give way to what the caller says, also when it says "nothing". */
  private buildRecord(event: string, properties: TrackProperties): Record<string, unknown> {
    return {
      ...flattenGroups(properties),
      user_info$$uuid: getUUID(),
      user_info$$is_activated: String(this.is_activated),
      ...flattenGroup('page_info', { ...this.pageInfo, ...properties.page_info }),
      ...flattenGroup('event_info', {
        current_page_name: this.getPathname(),
        source_page: this.getPrevPathname(),
        session_id: this.create_role_session_id,
        event,
        ...properties.event_info,
      }),
      ...flattenGroup('payment_info', { session_id: this.session_id, ...properties.payment_info }),
      ...getCommonProperties(),
    };
  }
}

export const sensorTrack = new SensorTrack();
