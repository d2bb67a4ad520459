import type { AttributionClient } from './types';

export type { AttributionClient, AttributionConfig, TrackingStatus } from './types';

/** Does nothing, because browsers have no installations that could come from a campaign. */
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
