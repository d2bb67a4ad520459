/** What is heard of one user from one long pause to the next. */
export interface Listening {
  /** Takes sound as it comes: one channel of 16-bit samples, 16,000 a second. */
  take(samples: Buffer): void;
  /**
   * Gives the words so far; more may follow. None is an empty text; nothing says that they cannot
   * be understood. Once the signal is aborted, nobody needs them.
   */
  understand(signal: AbortSignal): Promise<string | undefined>;
  /** Nothing follows. */
  end(): void;
}

/** What hears one user for as long as a call lasts. */
export interface CallHearing {
  listen(): Listening;
  close(): void;
}
