/** A store for `useSyncExternalStore`. */
export interface Observable<State> {
  /** Returns the same object until the state changes. */
  getState(): State;
  subscribe(listener: () => void): () => void;
}

export interface PlayerState {
  /** Whether the sound is ready to play. Stays true until the sound fails. */
  isLoaded: boolean;
  isPlaying: boolean;
  /** In seconds. */
  position: number;
  /** In seconds; 0 while unknown. */
  duration: number;
  /** Whether the sound has played to its end, and was not started or moved since. */
  hasEnded: boolean;
  /** Whether the sound could not be loaded or played. */
  hasFailed: boolean;
}

/** Plays a sound, which begins to load when the player is created. */
export interface AudioPlayer extends Observable<PlayerState> {
  /** Plays from the current position, or as soon as the sound has loaded. */
  play(): void;
  pause(): void;
  seekTo(seconds: number): Promise<void>;
  /** Stops the sound and frees its memory. Later calls do nothing. */
  release(): void;
}

export interface PlayerOptions {
  /** Phones: downloads the whole file into the cache before playing it. */
  downloadFirst?: boolean;
}

/** `uri` may be a remote address or a file that the app has stored. */
export type CreateAudioPlayer = (uri: string, options?: PlayerOptions) => AudioPlayer;

export interface RecorderState {
  isRecording: boolean;
  /** In milliseconds. */
  duration: number;
  /** The current volume, from 0 to 1. */
  level: number;
}

export interface Recording {
  /** The address of a file in the cache, with the extension of its format. */
  uri: string;
  /** In milliseconds. */
  duration: number;
}

/**
 * Records speech as AAC at 16000 Hz, with one channel and 32000 bit/s, or in the most similar format
 * that the browser supports. Can be used for several recordings, one after the other.
 */
export interface AudioRecorder extends Observable<RecorderState> {
  /** Opens the microphone, which needs the user's permission. Call it before each recording. */
  prepare(): Promise<void>;
  start(): void;
  /** Closes the microphone. Resolves to undefined if nothing was recorded. */
  stop(): Promise<Recording | undefined>;
  /** Frees the recorder. A running recording is lost. */
  release(): void;
}

export type CreateAudioRecorder = () => AudioRecorder;

export interface Microphone {
  /** Whether the app already has permission. Does not ask the user. */
  isAllowed(): Promise<boolean>;
  /** Asks the user for permission, unless the system no longer allows the question. */
  requestPermission(): Promise<boolean>;
}

/**
 * What the app uses the device's sound for:
 * - "playback": the loudspeaker, even in silent mode. Other apps become quieter on Android and
 *   continue on iOS.
 * - "recording": the loudspeaker and the microphone. Other apps pause.
 * - "call": the earpiece and the microphone, even in the background. Other apps pause.
 * - "loudCall": like "call", with the loudspeaker in place of the earpiece.
 *
 * The modes for recordings and calls last until `endAudioMode`. Only a call replaces a recording.
 */
export type AudioMode = 'playback' | 'recording' | 'call' | 'loudCall';
