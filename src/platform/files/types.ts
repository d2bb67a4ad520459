export interface FileInfo {
  exists: boolean;
  /** In bytes. Undefined if the file does not exist or its size is unknown. */
  size?: number;
}

/** A file that can be added to a `FormData`: an object with `uri` on phones, a `File` in browsers. */
export type FormFile = Blob & { uri?: string };

/**
 * The app's files. Functions that read a file also accept addresses from pickers and image functions.
 * Functions that write replace an existing file. All of them reject if they fail.
 */
export interface FileStore {
  /** The folder for files that must be kept. Both folders end with "/". */
  documentsDirectory: string;
  /** The folder for temporary files. The system may delete them at any time. */
  cacheDirectory: string;
  /** Resolves when `toLoadableUri` can find all stored files. Start-up waits for this. */
  ready: Promise<void>;
  /** Returns the address with which images and players can load a stored file. */
  toLoadableUri(uri: string): string;
  /** Whether an address belongs to an image or sound that is built into the app. */
  isPackagedAsset(reference: string): boolean;
  getInfo(uri: string): Promise<FileInfo>;
  readText(uri: string): Promise<string>;
  writeText(uri: string, text: string): Promise<void>;
  /** Also creates missing parent folders. Does nothing if the folder exists. */
  makeDirectory(uri: string): Promise<void>;
  copy(from: string, to: string): Promise<void>;
  move(from: string, to: string): Promise<void>;
  delete(uri: string): Promise<void>;
  /** Resolves to the HTTP status. Writes the file only if the request succeeded. */
  download(url: string, to: string): Promise<{ status: number }>;
  /** Returns the file in the form that a `FormData` accepts. */
  toFormFile(uri: string, name: string, mimeType: string): Promise<FormFile>;
  canExport(): Promise<boolean>;
  /** Opens the share sheet for a file on phones, or downloads the file in browsers. */
  export(uri: string, options: { mimeType: string; title?: string }): Promise<void>;
}
