import { Appearance } from 'react-native';
import { analyticsClient } from '@/platform/analytics';
import { createId } from '@/platform/ids';
import { settings } from '@/platform/settings';
import { appUpdater } from '@/platform/updates';
import { getUUID } from '../app';
import { logger } from '../diagnostics';
import { i18n, systemLanguage } from '../i18n';
import { atomStore, colorSchemePreferenceAtom, STORAGE_KEYS, SyncStorage } from '../state';
import { getPageName } from './pageNames';

type NestedAnalyticsProperties = object;

/**
 * Adds the group's name to the name of each field, as in "content_info$$id". Leaves out empty
 * values.
 */
function flattenPropertyGroup(
  name: string,
  group: NestedAnalyticsProperties,
): Record<string, unknown> {
  const nonEmptyFields = Object.entries(group).filter(([, value]) => Boolean(value));
  return Object.fromEntries(
    nonEmptyFields.map(([key, value]) => [`${name}$$${key}`, value as unknown]),
  );
}

/** Flattens the groups of fields in an event. Leaves out null and undefined, but keeps '' and 0. */
function flattenPropertyGroups(properties: Record<string, unknown>): Record<string, unknown> {
  const record: Record<string, unknown> = {};
  for (const [name, value] of Object.entries(properties)) {
    if (typeof value === 'object' && value !== null) {
      Object.assign(record, flattenPropertyGroup(name, value));
    } else if (value != null) {
      record[name] = value;
    }
  }
  return record;
}

/**
 * The properties of an analytics event. A property in a group is sent under a combined name:
 * `content_info: { id }` becomes "content_info$$id".
 */
export interface AnalyticsProperties {
  content_info?: NestedAnalyticsProperties;
  page_info?: NestedAnalyticsProperties;
  event_info?: NestedAnalyticsProperties;
  payment_info?: NestedAnalyticsProperties;
  app_add_info?: NestedAnalyticsProperties;
  [name: string]: unknown;
}

const DEBUG_SENSOR_TRACK_LOGS = false as boolean;

function getThemeMode(): string {
  const preference = atomStore.get(colorSchemePreferenceAtom);
  if (preference === 'light' || preference === 'dark') return preference;
  return Appearance.getColorScheme() === 'dark' ? 'auto_dark' : 'auto_light';
}

const getCommonProperties = () => ({
  platform: 'app',
  language: i18n.language,
  locale_country: systemLanguage,
  theme_mode: getThemeMode(),
  hot_update_bundle_id: appUpdater.getBundleId(),
  hot_update_cohort: appUpdater.getCohort(),
});

/** Sends events to product analytics. */
export class SensorTrack {
  /**
   * Links the events of one purchase, or of one visit to the wallet. Unless empty, sent with every
   * event as `payment_info$$session_id`.
   */
  session_id = '';
  create_role_session_id = '';
  /** Whether the user's last AI request succeeded. Sent with every event as `is_activated`. */
  is_activated = SyncStorage.getItem(STORAGE_KEYS.API_IS_VALID) === 'true';
  private pathname = '';
  private prevPathname = '';
  private pageInfo: NestedAnalyticsProperties = {};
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
    SyncStorage.trySetItem(STORAGE_KEYS.API_IS_VALID, String(value));
  }

  /** Sets the current page, which is added to all events. Call this before `pageView`. */
  setPathname(path: string): void {
    this.prevPathname = this.pathname;
    this.pathname = path;
  }

  init(): void {
    if (this.isInitialized) return;
    this.isInitialized = true;
    analyticsClient.start(settings.analyticsUrl);
  }

  /** Assigns all further events to the user. */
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

  /** Sets the data about the visible page, which is added to all events until it is cleared. */
  updatePageInfo(pageInfo: NestedAnalyticsProperties): void {
    this.pageInfo = pageInfo;
  }

  clearPageInfo(): void {
    this.pageInfo = {};
  }

  /**
   * Sets the current page, and reports a page view. Adds `pageInfo` to all events until the
   * returned function is called. Return that function from the effect of `useFocusEffect`, which
   * calls it before the next screen reports its own page.
   */
  enterPage(
    path: string,
    pageInfo: NestedAnalyticsProperties,
    properties?: AnalyticsProperties,
  ): () => void {
    this.setPathname(path);
    this.updatePageInfo(pageInfo);
    this.pageView(properties);
    return () => this.clearPageInfo();
  }

  track(event: string, properties: AnalyticsProperties = {}): void {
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

  pageView(properties?: AnalyticsProperties): void {
    this.view('app_screen_view', properties);
  }

  view(event: string, properties: AnalyticsProperties = {}): void {
    this.track(event, {
      ...properties,
      event_info: { action: 'VIEW', event, ...properties.event_info },
    });
  }

  click(event: string, properties: AnalyticsProperties = {}): void {
    this.track(event, {
      ...properties,
      event_info: { action: 'CLICK', event, ...properties.event_info },
    });
  }

  /**
   * Builds the data of an event. The caller's fields override the default ones. If the caller's
   * value is '' or 0, the field is not sent at all.
   */
  private buildRecord(event: string, properties: AnalyticsProperties): Record<string, unknown> {
    return {
      ...flattenPropertyGroups(properties),
      user_info$$uuid: getUUID(),
      user_info$$is_activated: String(this.is_activated),
      ...flattenPropertyGroup('page_info', { ...this.pageInfo, ...properties.page_info }),
      ...flattenPropertyGroup('event_info', {
        current_page_name: this.getPathname(),
        source_page: this.getPrevPathname(),
        session_id: this.create_role_session_id,
        event,
        ...properties.event_info,
      }),
      ...flattenPropertyGroup('payment_info', {
        session_id: this.session_id,
        ...properties.payment_info,
      }),
      ...getCommonProperties(),
    };
  }
}

export const sensorTrack = new SensorTrack();
