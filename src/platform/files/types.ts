export interface FileInfo {
  exists: boolean;
  /** In bytes; absent when there is no file or its size is unknown. */
  size?: number;
}

/** A file as a multipart form takes it: a record on phones, a `File` in the browser. */
export type FormFile = Blob & { uri?: string };

/**
 * The app's own files. Every `uri` may also be one that a picker or an image tool gave. A write
 * replaces what stood there, and a call that cannot be carried out rejects.
 */
export interface FileStore {
  /** Kept until the app is removed. Both directories end with "/". */
  documentsDirectory: string;
  /** The system may clear it. */
  cacheDirectory: string;
  /** Resolves when `toLoadableUri` knows all stored files; start-up waits for it. */
  ready: Promise<void>;
  /** The address under which image views and players load a stored file. */
  toLoadableUri(uri: string): string;
  /** Whether a reference names one of the pictures or sounds that the app came with. */
  isPackagedAsset(reference: string): boolean;
  getInfo(uri: string): Promise<FileInfo>;
  readText(uri: string): Promise<string>;
  writeText(uri: string, text: string): Promise<void>;
  /** Makes missing parents too; an existing directory is fine. */
  makeDirectory(uri: string): Promise<void>;
  copy(from: string, to: string): Promise<void>;
  move(from: string, to: string): Promise<void>;
  delete(uri: string): Promise<void>;
  /** Answers the reply's status; only the body of a success is kept. */
  download(url: string, to: string): Promise<{ status: number }>;
  /** The file as a part of a `FormData`. */
  toFormFile(uri: string, name: string, mimeType: string): Promise<FormFile>;
  canExport(): Promise<boolean>;
  /** Hands a file to the user: the share sheet on phones, a download in the browser. */
  export(uri: string, options: { mimeType: string; title?: string }): Promise<void>;
}
