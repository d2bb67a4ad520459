export interface MicrophoneOptions {
  /** Abort this signal to close the microphone, even while the microphone is still opening. */
  signal: AbortSignal;
  /** Receives samples of one channel, from -1 to 1. */
  onSound(samples: Float32Array, sampleRate: number): void;
  /** Called when the microphone has failed and no other microphone is available. */
  onLost(): void;
}

/**
 * Opens the microphone, and asks the user for permission if necessary. Resolves when the microphone
 * is open, or when it was closed again because `signal` was aborted.
 */
export type ListenToMicrophone = (options: MicrophoneOptions) => Promise<void>;

export interface AudioOutputSelector {
  /**
   * Selects the loudspeaker or the earpiece. If headphones are connected, the sound plays through
   * the headphones instead.
   */
  setLoudspeaker(isOn: boolean): Promise<void>;
  /**
   * Switches the device back from the audio mode for calls to normal playback. After that,
   * `setLoudspeaker` does nothing.
   */
  release(): void;
}

/** A sound that begins to load as soon as it is created. */
export interface PlayableSound {
  /**
   * Plays the sound, and resolves at its end or when `stop` is called. Rejects if the sound cannot
   * be played. Call this only once.
   */
  play(): Promise<void>;
  /** Stops the sound and frees its memory. Call this even if the sound has already ended. */
  stop(): void;
}

/** Plays the voice of the role (the AI character) in a call. */
export interface SoundOutput {
  load(url: string): PlayableSound;
  /**
   * Sets the playback volume, from 0 to 100. Higher values count as 100, because amplified sounds
   * crackle. On phones, the volume of a sound that is already playing does not change.
   */
  setVolume(volume: number): void;
  /**
   * Measures how loud the role is speaking at this moment, from 0 to 100. Returns undefined on
   * phones, which cannot measure this.
   */
  getVolume(): number | undefined;
  close(): void;
}
