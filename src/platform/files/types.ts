export interface FileInfo {
  exists: boolean;
  /** In bytes. Undefined if the file does not exist or its size is unknown. */
  size?: number;
}

/**
 * A file that can be added to a `FormData`. On phones, this is an object with `uri`; in browsers,
 * it is a `File`.
 */
export type FormFile = Blob & { uri?: string };

/**
 * The app's files. Functions that read a file also accept the URIs that pickers and image functions
 * return. Functions that write a file replace an existing one. All functions reject if they fail.
 */
export interface FileStore {
  /** The folder for files that must be kept, ending with "/". */
  documentsDirectory: string;
  /**
   * The folder for temporary files, ending with "/". The system may delete the files at any time.
   */
  cacheDirectory: string;
  /**
   * Resolves when all stored files are known, so that `toLoadableUri` works. The start of the app
   * waits for this.
   */
  ready: Promise<void>;
  /** Returns the URI from which images and players can load a stored file. */
  toLoadableUri(uri: string): string;
  /** Whether a URI belongs to an image or sound in the app's bundle. */
  isPackagedAsset(reference: string): boolean;
  getInfo(uri: string): Promise<FileInfo>;
  readText(uri: string): Promise<string>;
  writeText(uri: string, text: string): Promise<void>;
  /** Also creates missing parent folders. Does nothing if the folder exists. */
  makeDirectory(uri: string): Promise<void>;
  copy(from: string, to: string): Promise<void>;
  move(from: string, to: string): Promise<void>;
  delete(uri: string): Promise<void>;
  /**
   * Resolves to the HTTP status. Writes the file only if the request succeeded. Calls `onProgress`
   * whenever a part of the file has arrived.
   */
  download(url: string, to: string, onProgress?: () => void): Promise<{ status: number }>;
  /** Returns the file as a value that can be added to a `FormData`. */
  toFormFile(uri: string, name: string, mimeType: string): Promise<FormFile>;
  canExport(): Promise<boolean>;
  /** Opens the share sheet for a file on phones, or downloads the file in browsers. */
  export(uri: string, options: { mimeType: string; title?: string }): Promise<void>;
}
