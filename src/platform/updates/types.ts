export interface AvailableUpdate {
  id: string;
  /** Whether the app must restart with the update as soon as it is downloaded. */
  shouldForceUpdate: boolean;
  /**
   * Downloads the update. Resolves to true if the update will run after the next start of the app.
   */
  download(): Promise<boolean>;
  /** Further information for developers, if the server sends any. */
  details?: UpdateDetails;
}

export interface UpdateDetails {
  status: 'UPDATE' | 'ROLLBACK';
  message?: string;
  fileUrl?: string;
  manifestUrl?: string;
  assetCount: number;
}

interface UpdateCheckOptions {
  strategy: string;
  onError(error: unknown): void;
  /**
   * The channel to check. Defaults to the current channel. The app changes to this channel only
   * when it downloads an update from it.
   */
  channel?: string;
}

/** Updates the app's JavaScript bundle without a release in the app stores. */
export interface AppUpdater {
  /**
   * Turns updates on if the build supports them, unless `baseUrl` is empty. Update requests always
   * use the URL in the native build, not `baseUrl`.
   */
  start(options: { baseUrl: string; onError(error: unknown): void }): void;
  /** Returns the id of the running bundle, or "" in browsers. */
  getBundleId(): string;
  getBuiltInBundleId(): string;
  getChannel(): string;
  /**
   * Returns the group to which this device belongs. Updates are released to one group after
   * another.
   */
  getCohort(): string;
  /**
   * Resolves to null if there is no update, if updates are turned off, or if the check fails.
   * Reports a failed check to `onError`. Never rejects.
   */
  checkForUpdate(options: UpdateCheckOptions): Promise<AvailableUpdate | null>;
  reload(): Promise<void>;
  /** Returns the ids of bundles that crashed when they were started. */
  getCrashHistory(): string[];
  clearCrashHistory(): void;
}

/** Functions for the developers' update panel. */
export interface AppUpdateDebugTools {
  /** Whether `start` has turned updates on. If not, `checkForUpdate` never finds an update. */
  isStarted(): boolean;
  /** Returns the channel that the app was built for. */
  getDefaultChannel(): string;
  /**
   * Returns the fingerprint of this build, which is its runtime version. The build can only run
   * bundles with the same version.
   */
  getFingerprint(): string;
  setCohort(cohort: string): void;
  /**
   * Switches back to the channel that the app was built for. Returns whether the channel has
   * changed.
   */
  resetChannel(): boolean;
  useDownloadProgress(): UpdateDownloadProgress;
}

export interface UpdateDownloadProgress {
  /** From 0 to 1. */
  progress: number;
  /** The number of downloaded bytes. Undefined if unknown. */
  bytes?: number;
  totalBytes?: number;
  /** Whether a downloaded bundle will run after the next start. */
  isDownloaded: boolean;
}

/** Used in place of a missing bundle id. */
export const NIL_BUNDLE_ID = '00000000-0000-0000-0000-000000000000';
