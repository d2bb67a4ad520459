export interface ShareResult {
  isShared: boolean;
  /** Where it went, as the system names it: an activity or an app. */
  target?: string;
}

/**
 * Opens the system's sheet to share a text, and rejects where that fails. Files go the way of
 * `files.export`.
 */
export type ShareText = (text: string) => Promise<ShareResult>;
