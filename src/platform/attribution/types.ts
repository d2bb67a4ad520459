export interface AttributionConfig {
  appToken: string;
  environment: 'production';
  /**
   * Whether `getAttribution` also returns the price of the advertisement that led to the
   * installation.
   */
  isCostDataInAttributionEnabled: boolean;
}

export type TrackingPermissionStatus = 'undetermined' | 'denied' | 'granted';

/**
 * Reports installations to a service that finds out which advertising campaign led to each of them.
 */
export interface AdAttributionClient {
  /** Whether the app must ask the user for permission to track, which only iPhones require. */
  readonly needsPermission: boolean;
  start(config: AttributionConfig): void;
  stop(): void;
  /**
   * Shows the system's dialog. The system shows it only once, so later calls resolve to the earlier
   * decision.
   */
  requestTrackingPermission(): Promise<TrackingPermissionStatus>;
  /** Resolves to the advertising id of an iPhone, or to null on other devices. */
  getIdfa(): Promise<string | null>;
  /** Resolves to the id that the attribution service has given to the device. */
  getAdid(): Promise<string | null>;
  getAttribution(): Promise<object | null>;
  trackEvent(eventToken: string): void;
}
