import { requireOptionalNativeModule } from 'expo';
import { Platform } from 'react-native';
import { settings } from '@/platform/settings';
import type { AdAttributionClient, AttributionConfig } from './types';

export type { AdAttributionClient, AttributionConfig, TrackingStatus } from './types';

/** The native module of the attribution service. Only some builds contain it. */
interface AttributionModule {
  start(config: AttributionConfig): void;
  stop(): void;
  getAdid(): Promise<string | null>;
  getAttribution(): Promise<object | null>;
  trackEvent(eventToken: string): void;
}

const adAttributionNativeModule =
  requireOptionalNativeModule<AttributionModule>('OmbrinAttribution');

let isStarted = false;

export const adAttributionClient: AdAttributionClient = {
  needsPermission:
    Platform.OS === 'ios' && !!adAttributionNativeModule && !!settings.attributionToken,
  start(config) {
    if (!adAttributionNativeModule || !config.appToken) return;
    adAttributionNativeModule.start(config);
    isStarted = true;
  },
  stop() {
    if (isStarted) adAttributionNativeModule?.stop();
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
  getAdid: async () =>
    isStarted && adAttributionNativeModule ? adAttributionNativeModule.getAdid() : null,
  getAttribution: async () =>
    isStarted && adAttributionNativeModule ? adAttributionNativeModule.getAttribution() : null,
  trackEvent(eventToken) {
    if (isStarted) adAttributionNativeModule?.trackEvent(eventToken);
  },
};
