import { requireOptionalNativeModule } from 'expo';
import { Platform } from 'react-native';
import { settings } from '@/platform/settings';
import type { AttributionClient, AttributionConfig } from './types';

export type { AttributionClient, AttributionConfig, TrackingStatus } from './types';

/** The native module of the attribution service. Only some builds contain it. */
interface AttributionModule {
  start(config: AttributionConfig): void;
  stop(): void;
  getAdid(): Promise<string | null>;
  getAttribution(): Promise<object | null>;
  trackEvent(eventToken: string): void;
}

const nativeAttribution = requireOptionalNativeModule<AttributionModule>('OmbrinAttribution');

let isStarted = false;

export const attributionClient: AttributionClient = {
  needsPermission: Platform.OS === 'ios' && !!nativeAttribution && !!settings.attributionToken,
  start(config) {
    if (!nativeAttribution || !config.appToken) return;
    nativeAttribution.start(config);
    isStarted = true;
  },
  stop() {
    if (isStarted) nativeAttribution?.stop();
    isStarted = false;
  },
  async requestTrackingPermission() {
    const { requestTrackingPermissionsAsync } = await import('expo-tracking-transparency');
    const { status } = await requestTrackingPermissionsAsync();
    return status;
  },
  async getIdfa() {
    if (Platform.OS !== 'ios') return null;
    const { getAdvertisingId } = await import('expo-tracking-transparency');
    return getAdvertisingId();
  },
  getAdid: async () => (isStarted && nativeAttribution ? nativeAttribution.getAdid() : null),
  getAttribution: async () =>
    isStarted && nativeAttribution ? nativeAttribution.getAttribution() : null,
  trackEvent(eventToken) {
    if (isStarted) nativeAttribution?.trackEvent(eventToken);
  },
};
