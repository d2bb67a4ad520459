export interface MicrophoneUse {
  /** Closes the microphone at once, also one that is still about to open. */
  signal: AbortSignal;
  /** One channel of samples from -1 to 1. */
  onSound(samples: Float32Array, sampleRate: number): void;
  /** The microphone is gone or fails, and no other could take its place. */
  onLost(): void;
}

/** Resolves once the microphone is open, which needs the user's permission. */
export type ListenToMicrophone = (use: MicrophoneUse) => Promise<void>;

/** Where the others in the room are heard, from the first wish to the end of the call. */
export interface SoundRoute {
  /** Through the loudspeaker or the earpiece, and in both cases through headphones that are there. */
  lead(toLoudspeaker: boolean): Promise<void>;
  end(): void;
}

/** A sound that loads as soon as it is made. */
export interface Sound {
  /** Resolves at its end, and rejects when it cannot be played. */
  play(): Promise<void>;
  /** Silences it and frees what it holds; also needed after its end. */
  stop(): void;
}

/** Through which the others in the room are heard. */
export interface SoundOutput {
  load(url: string): Sound;
  /** 100 leaves a sound as it is, and more does too: it would crackle. */
  setVolume(volume: number): void;
  /** How loud it is now, from 0 to 100; nothing where the device cannot tell. */
  getVolume(): number | undefined;
  close(): void;
}
