/** A state that components can read with React's `useSyncExternalStore`. */
export interface ObservableState<State> {
  /**
   * Must return the same object until the state changes. Otherwise, components would re-render
   * endlessly.
   */
  getState(): State;
  subscribe(listener: () => void): () => void;
}

export interface PlayerState {
  /** Whether the sound is ready to play. Once true, this becomes false only after an error. */
  isLoaded: boolean;
  isPlaying: boolean;
  /** In seconds. */
  position: number;
  /** In seconds. 0 if unknown. */
  duration: number;
  /**
   * Whether the sound has reached its end. Becomes false when the sound is played again or its
   * position is changed.
   */
  hasEnded: boolean;
  /** Whether the sound cannot be loaded or played. To try again, create another player. */
  hasFailed: boolean;
}

/** Plays a sound, which begins to load when the player is created. */
export interface AudioPlayer extends ObservableState<PlayerState> {
  /**
   * Plays the sound from its current position, as soon as the sound has loaded. If `hasFailed` is
   * true, create a new player instead.
   */
  play(): void;
  pause(): void;
  seekTo(seconds: number): Promise<void>;
  /**
   * Stops the sound and frees its memory. The player cannot play again, but calling its methods is
   * still safe.
   */
  release(): void;
}

export interface PlayerOptions {
  /** Whether phones download the whole file into the cache before playing it. */
  downloadFirst?: boolean;
}

/** `uri` is the URL of a sound, or the URI of a file that the app has stored. */
export type CreateAudioPlayer = (uri: string, options?: PlayerOptions) => AudioPlayer;

export interface Recording {
  /** The URI of a file in the cache, whose extension matches its format. */
  uri: string;
  /** In milliseconds. */
  duration: number;
}

export interface RunningRecording {
  /** Returns the duration so far, in milliseconds. Do not call this after `stop`. */
  getDuration(): number;
  /**
   * Ends the recording, and closes the microphone even if this fails. Resolves to undefined if
   * nothing was recorded. Call this only once.
   */
  stop(): Promise<Recording | undefined>;
}

/**
 * Opens the microphone, which needs the user's permission, and starts to record. If `signal` is
 * aborted before that, closes the microphone again and resolves to undefined.
 *
 * Records speech as AAC (16000 Hz, one channel, 32000 bit/s), or in the most similar format that
 * the browser supports.
 */
export type StartRecording = (signal: AbortSignal) => Promise<RunningRecording | undefined>;

export interface Microphone {
  /** Whether the app already has permission. Does not ask the user. */
  isAllowed(): Promise<boolean>;
  /**
   * Asks the user for permission, if the system still allows that. Resolves to true if the app may
   * use the microphone.
   */
  requestPermission(): Promise<boolean>;
}

/**
 * How the app uses the device's sound. After a recording or a call, call `endAudioMode`.
 * - "playback": the loudspeaker, even in silent mode. Other apps become quieter on Android and
 *   continue on iOS.
 * - "recording": the loudspeaker and the microphone. Other apps pause.
 * - "call": the earpiece and the microphone, even in the background. Other apps pause.
 * - "loudCall": like "call", but with the loudspeaker instead of the earpiece.
 */
export type AudioMode = 'playback' | 'recording' | 'call' | 'loudCall';
