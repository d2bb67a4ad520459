export interface ShareResult {
  isShared: boolean;
  /** The system's id of the app that received the text, if known. */
  target?: string;
}

/** Opens the system's share sheet for a text. To share a file, use `files.export`. */
export type ShareText = (text: string) => Promise<ShareResult>;
