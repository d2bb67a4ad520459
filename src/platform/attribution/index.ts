import type { AttributionClient } from './types';

export type { AttributionClient, AttributionConfig, TrackingStatus } from './types';

/** The service attributes installs, of which a browser has none. */
export const attributionClient: AttributionClient = {
  needsPermission: false,
  start: () => undefined,
  stop: () => undefined,
  requestTrackingPermission: async () => 0,
  getIdfa: async () => null,
  getAdid: async () => null,
  getAttribution: async () => null,
  trackEvent: () => undefined,
};
