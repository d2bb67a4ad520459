import { requireOptionalNativeModule } from 'expo';
import { Platform } from 'react-native';
import { settings } from '@/platform/settings';
import type { AdAttributionClient, AttributionConfig } from './types';

export type { AdAttributionClient, AttributionConfig, TrackingPermissionStatus } from './types';

/** The native module of the attribution service. Only some builds contain it. */
interface AttributionModule {
  start(config: AttributionConfig): void;
  stop(): void;
  getAdid(): Promise<string | null>;
  getAttribution(): Promise<object | null>;
  trackEvent(eventToken: string): void;
}

const nativeModule = requireOptionalNativeModule<AttributionModule>('OmbrinAttribution');

/** The native module, if `start` has started it. Undefined again after `stop`. */
let startedModule: AttributionModule | undefined;

export const adAttributionClient: AdAttributionClient = {
  // Without the module or the token, `start` does nothing, so the app needs no permission to track.
  needsPermission: Platform.OS === 'ios' && !!nativeModule && !!settings.attributionToken,
  start(config) {
    if (!nativeModule || !config.appToken) return;
    nativeModule.start(config);
    startedModule = nativeModule;
  },
  stop() {
    startedModule?.stop();
    startedModule = undefined;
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
  getAdid: async () => startedModule?.getAdid() ?? null,
  getAttribution: async () => startedModule?.getAttribution() ?? null,
  trackEvent: (eventToken) => startedModule?.trackEvent(eventToken),
};
