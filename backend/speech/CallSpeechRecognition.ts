/** Recognizes what a user says between two long pauses. */
export interface UtteranceRecognizer {
  /** Adds audio: one channel of 16-bit samples, 16,000 per second. */
  add(samples: Buffer): void;
  /**
   * Resolves to the text of the audio so far: empty if nothing was said, undefined if the speech is
   * unintelligible. `signal` is aborted when the text is no longer needed.
   */
  recognize(signal: AbortSignal): Promise<string | undefined>;
  /** Called when the user has finished speaking, after the last call of `add`. */
  end(): void;
}

export interface CallSpeechRecognition {
  createUtteranceRecognizer(): UtteranceRecognizer;
  close(): void;
}
