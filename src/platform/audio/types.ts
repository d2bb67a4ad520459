/** Something that changes by itself, in the form that `useSyncExternalStore` reads. */
export interface Observable<State> {
  /** The same object until something has changed. */
  getState(): State;
  subscribe(listener: () => void): () => void;
}

export interface PlayerState {
  /** Ready to play. Once it is, it stays so until the sound fails. */
  isLoaded: boolean;
  isPlaying: boolean;
  /** In seconds. */
  position: number;
  /** In seconds; 0 while it is not known. */
  duration: number;
  /** It has played to its end, and nothing was done with it since. */
  hasEnded: boolean;
  /** It cannot be loaded or played. */
  hasFailed: boolean;
}

/** Plays one sound, which loads as soon as the player is made. */
export interface AudioPlayer extends Observable<PlayerState> {
  /** Goes on where it stands. */
  play(): void;
  pause(): void;
  seekTo(seconds: number): Promise<void>;
  /** Ends the player and frees what it holds. */
  release(): void;
}

export interface PlayerOptions {
  /** Waits for the whole file before it counts as loaded. */
  downloadFirst?: boolean;
}

/** The address may be a remote one or that of a file which the app has stored. */
export type CreateAudioPlayer = (uri: string, options?: PlayerOptions) => AudioPlayer;

export interface RecorderState {
  isRecording: boolean;
  /** In milliseconds. */
  duration: number;
  /** How loud it is now, from 0 to 1. */
  level: number;
}

export interface Recording {
  /** A file in the cache, with the extension of its format. */
  uri: string;
  /** In milliseconds. */
  duration: number;
}

/**
 * Records speech, one recording after the other: AAC at 16000 Hz, one channel and 32000 bit/s, or
 * what comes nearest to it in the browser.
 */
export interface AudioRecorder extends Observable<RecorderState> {
  /** Takes the microphone, which needs the user's permission. */
  prepare(): Promise<void>;
  start(): void;
  /** Lets the microphone go. Nothing when nothing was recorded. */
  stop(): Promise<Recording | undefined>;
  /** Ends the recorder; what it still records is lost. */
  release(): void;
}

export type CreateAudioRecorder = () => AudioRecorder;

export interface Microphone {
  /** Whether the user has allowed it before; asks nothing. */
  isAllowed(): Promise<boolean>;
  /** Asks the user where the system still lets the app ask. */
  requestPermission(): Promise<boolean>;
}

/**
 * What the device's sound is for. "playback": through the loudspeaker, also while the phone is
 * silenced; other apps' sound is lowered on Android and goes on beside it on iOS. "recording":
 * the same with the microphone, and other apps pause. "call": the microphone and the earpiece, also
 * while the app is in the background, and other apps pause; "loudCall": the same with the
 * loudspeaker. A recording and a call keep the sound until `endAudioMode`: only a call takes it from
 * a recording.
 */
export type AudioMode = 'playback' | 'recording' | 'call' | 'loudCall';
