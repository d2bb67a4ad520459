import { requireOptionalNativeModule } from 'expo';
import { Platform } from 'react-native';
import { settings } from '@/platform/settings';
import type { AttributionClient, AttributionConfig, TrackingStatus } from './types';

export type { AttributionClient, AttributionConfig, TrackingStatus } from './types';

/** The service's native library, in builds that carry it. */
interface AttributionModule {
  start(config: AttributionConfig): void;
  stop(): void;
  getAdid(): Promise<string | null>;
  getAttribution(): Promise<object | null>;
  trackEvent(eventToken: string): void;
}

const service = requireOptionalNativeModule<AttributionModule>('OmbrinAttribution');

const STATUSES: Record<string, TrackingStatus> = { undetermined: 0, denied: 2, granted: 3 };

let isStarted = false;

export const attributionClient: AttributionClient = {
  needsPermission: Platform.OS === 'ios' && !!service && !!settings.attributionToken,
  start(config) {
    if (!service || !config.appToken) return;
    service.start(config);
    isStarted = true;
  },
  stop() {
    if (isStarted) service?.stop();
    isStarted = false;
  },
  async requestTrackingPermission() {
    const { requestTrackingPermissionsAsync } = await import('expo-tracking-transparency');
    const { status } = await requestTrackingPermissionsAsync();
    return STATUSES[status] ?? 0;
  },
  async getIdfa() {
    if (Platform.OS !== 'ios') return null;
    const { getAdvertisingId } = await import('expo-tracking-transparency');
    return getAdvertisingId();
  },
  getAdid: async () => (isStarted && service ? service.getAdid() : null),
  getAttribution: async () => (isStarted && service ? service.getAttribution() : null),
  trackEvent(eventToken) {
    if (isStarted) service?.trackEvent(eventToken);
  },
};
