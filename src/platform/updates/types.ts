export interface AvailableUpdate {
  id: string;
  /** The app restarts into it as soon as it is downloaded. */
  shouldForceUpdate: boolean;
  /** Answers whether the bundle is there now, ready for the next start. */
  download(): Promise<boolean>;
  /** What developers want to know besides, as far as the server tells it. */
  details?: UpdateDetails;
}

export interface UpdateDetails {
  status: 'UPDATE' | 'ROLLBACK';
  message?: string;
  fileUrl?: string;
  manifestUrl?: string;
  assetCount: number;
}

interface RequestOptions {
  requestHeaders: Record<string, string>;
  onError(error: unknown): void;
}

interface CheckOptions extends RequestOptions {
  strategy: string;
  /** Another channel than the app follows. It follows this one once an update of it is installed. */
  channel?: string;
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
  checkForUpdate(options: CheckOptions): Promise<AvailableUpdate | null>;
  reload(): Promise<void>;
  /** The bundles that crashed when they were started. */
  getCrashHistory(): string[];
  clearCrashHistory(): boolean;
}

/** What only developers see of the client, and change. */
export interface UpdateTools {
  /** A client that has not started finds no updates, whatever the server has. */
  isStarted(): boolean;
  /** The channel that the app was built for. */
  getDefaultChannel(): string;
  /** What a bundle must be made for to run in this build. */
  getFingerprint(): string;
  setCohort(cohort: string): void;
  /** Goes back to the default channel. False says that the app was on it. */
  resetChannel(): boolean;
  /** For components: they follow the download. */
  useDownload(): UpdateDownload;
}

export interface UpdateDownload {
  /** 0 to 1. */
  progress: number;
  /** Where the client counts them. */
  bytes?: number;
  totalBytes?: number;
  /** A bundle waits for the next start. */
  isDownloaded: boolean;
}

/** Stands for the absence of a bundle's id. */
export const NIL_BUNDLE_ID = '00000000-0000-0000-0000-000000000000';
