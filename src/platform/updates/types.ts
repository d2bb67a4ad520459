export interface AvailableUpdate {
  id: string;
  /** The app restarts into it as soon as it is downloaded. */
  shouldForceUpdate: boolean;
  /** Answers whether the bundle is there now, ready for the next start. */
  download(): Promise<boolean>;
}

interface RequestOptions {
  requestHeaders: Record<string, string>;
  onError(error: unknown): void;
}

/** The client that replaces the app's script bundle without a release in the stores. */
export interface UpdateClient {
  start(options: RequestOptions & { baseUrl: string }): void;
  /** The running bundle; empty where there is none. */
  getBundleId(): string;
  /** The bundle that is built into the app. */
  getMinBundleId(): string;
  getChannel(): string;
  /** The group of devices that this one belongs to when an update is rolled out in steps. */
  getCohort(): string;
  checkForUpdate(options: RequestOptions & { strategy: string }): Promise<AvailableUpdate | null>;
  reload(): Promise<void>;
  /** The bundles that crashed when they were started. */
  getCrashHistory(): string[];
  clearCrashHistory(): boolean;
}

/** Stands for the absence of a bundle's id. */
export const NIL_BUNDLE_ID = '00000000-0000-0000-0000-000000000000';
