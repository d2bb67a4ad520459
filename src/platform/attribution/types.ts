export interface AttributionConfig {
  appToken: string;
  environment: 'production';
  /** Attribution also tells what an install cost. */
  isCostDataInAttributionEnabled: boolean;
}

/** The system's answer to the request to track: 2 is denied, 3 is authorized. */
export type TrackingStatus = 0 | 1 | 2 | 3;

/** The client of the service that knows which campaign an install came from. */
export interface AttributionClient {
  /** The user of this build has to allow it first. Most builds track nobody. */
  readonly needsPermission: boolean;
  start(config: AttributionConfig): void;
  stop(): void;
  requestTrackingPermission(): Promise<TrackingStatus>;
  /** The device's advertising identifier, on iOS only. */
  getIdfa(): Promise<string | null>;
  /** The service's own id of the device. */
  getAdid(): Promise<string | null>;
  getAttribution(): Promise<object | null>;
  trackEvent(eventToken: string): void;
}
