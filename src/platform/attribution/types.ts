export interface AttributionConfig {
  appToken: string;
  environment: 'production';
  /** Whether the price of the advertisement is included in the attribution. */
  isCostDataInAttributionEnabled: boolean;
}

/**
 * The user's decision about tracking: 0 is undecided, 1 restricted by the system, 2 denied and 3
 * allowed.
 */
export type TrackingStatus = 0 | 1 | 2 | 3;

/**
 * Reports installations to a service that finds out which advertising campaign led to each of them.
 */
export interface AttributionClient {
  /** Whether to ask the user for permission first. False in builds without the service. */
  readonly needsPermission: boolean;
  start(config: AttributionConfig): void;
  stop(): void;
  requestTrackingPermission(): Promise<TrackingStatus>;
  /** Resolves to the device's advertising identifier, on iOS only. */
  getIdfa(): Promise<string | null>;
  /** Resolves to the service's id for the device. */
  getAdid(): Promise<string | null>;
  getAttribution(): Promise<object | null>;
  trackEvent(eventToken: string): void;
}
