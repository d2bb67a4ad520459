export interface MicrophoneOptions {
  /** Closes the microphone when aborted, even if the microphone is still opening. */
  signal: AbortSignal;
  /** Receives samples of one channel, from -1 to 1. */
  onSound(samples: Float32Array, sampleRate: number): void;
  /** The microphone has failed, and no other microphone could replace it. */
  onLost(): void;
}

/**
 * Opens the microphone, which needs the user's permission. Resolves once it is open, or was closed
 * by the signal meanwhile.
 */
export type ListenToMicrophone = (options: MicrophoneOptions) => Promise<void>;

/** Decides where the sound of a call is played. */
export interface SoundRoute {
  /** Selects the loudspeaker or the earpiece. Connected headphones are preferred to both. */
  setLoudspeaker(isOn: boolean): Promise<void>;
  /** Returns the device to its usual sound mode. */
  release(): void;
}

/** A sound that begins to load as soon as it is created. */
export interface Sound {
  /**
   * Resolves at the end of the sound and rejects if it cannot be played. May stay pending forever
   * after `stop`.
   */
  play(): Promise<void>;
  /** Stops the sound and frees its memory. Also needed after the sound has ended. */
  stop(): void;
}

/** Plays the voices of the others in a room. */
export interface SoundOutput {
  load(url: string): Sound;
  /**
   * Sets the volume, from 0 to 100. Higher values count as 100, because amplified sounds crackle.
   * Phones apply it from the next sound on.
   */
  setVolume(volume: number): void;
  /** Returns the current volume, from 0 to 100, or undefined if the device cannot measure it. */
  getVolume(): number | undefined;
  close(): void;
}
