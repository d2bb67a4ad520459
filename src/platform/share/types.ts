export interface ShareResult {
  isShared: boolean;
  /** The id of the app that the user has chosen in the share sheet, if known. */
  target?: string;
}

/** Opens the system's share sheet for a text. To share a file, use `files.export`. */
export type ShareTextFunction = (text: string) => Promise<ShareResult>;
