/** What has files open that the next start of the app needs. */
interface OpenFiles {
  /** Resolves when nothing is open any more. From then on nobody opens anything. */
  close(): Promise<void>;
  /** For an app that goes on, since it could not start again. */
  reopen(): void;
}

/** Empty until the room is loaded that has them; before that nothing is open. */
export const beforeRestart: Partial<OpenFiles> = {};

/** Called by the room that has them. */
export function closeBeforeRestart(files: OpenFiles): void {
  Object.assign(beforeRestart, files);
}
