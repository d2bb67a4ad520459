import type { AttributionClient } from './types';

export type { AttributionClient, AttributionConfig, TrackingStatus } from './types';

/** Does nothing in browsers, where no installation can come from a campaign. */
export const attributionClient: AttributionClient = {
  needsPermission: false,
  start: () => undefined,
  stop: () => undefined,
  requestTrackingPermission: async () => 'undetermined',
  getIdfa: async () => null,
  getAdid: async () => null,
  getAttribution: async () => null,
  trackEvent: () => undefined,
};
