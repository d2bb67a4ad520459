export interface ShareResult {
  isShared: boolean;
  /** The system's id of the app to which the text was shared, if known. */
  target?: string;
}

/** Opens the system's share sheet for a text. To share a file, use `files.export`. */
export type ShareText = (text: string) => Promise<ShareResult>;
