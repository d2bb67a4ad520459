import type { AdAttributionClient } from './types';

export type { AdAttributionClient, AttributionConfig, TrackingPermissionStatus } from './types';

/** Does nothing in browsers, where no installation can come from a campaign. */
export const adAttributionClient: AdAttributionClient = {
  needsPermission: false,
  start: () => undefined,
  stop: () => undefined,
  requestTrackingPermission: async () => 'undetermined',
  getIdfa: async () => null,
  getAdid: async () => null,
  getAttribution: async () => null,
  trackEvent: () => undefined,
};
