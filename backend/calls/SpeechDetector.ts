const SAMPLE_RATE = 16_000;
/**
 * Quieter sounds do not count as speech. The loudness is the root mean square of the samples, which
 * range up to 32,767.
 */
const MIN_SPEECH_LOUDNESS = 300;
/**
 * After a short pause, the role begins to prepare its reply, but the user can still continue. A
 * long pause ends the user's turn.
 */
const SHORT_PAUSE_MS = 300;
const LONG_PAUSE_MS = 600;
/** Minimum duration of speech. Shorter sounds, such as clicks, are ignored. */
const MIN_SPEECH_MS = 200;
/**
 * Maximum duration of a turn. Without this limit, constant noise would prevent the end of the turn.
 */
const MAX_TURN_MS = 30_000;
/**
 * How much audio to keep from before the first detected speech. Without this audio, the soft
 * beginning of the first word would be missing.
 */
const AUDIO_BEFORE_SPEECH_MS = 300;
/**
 * How far the received audio may be ahead of real time before the server drops it. After a
 * reconnect, the app sends up to about 15 seconds of missed audio at once.
 */
const MAX_BACKLOG_MS = 20_000;

const getDurationMs = (samples: Buffer) => (samples.length / 2 / SAMPLE_RATE) * 1000;

/** Returns the root mean square of the samples. */
function getLoudness(samples: Buffer): number {
  let sum = 0;
  for (let offset = 0; offset < samples.length; offset += 2) {
    sum += samples.readInt16LE(offset) ** 2;
  }
  return Math.sqrt(sum / (samples.length / 2));
}

/**
 * A part of the user's turn. A turn is everything that the user says until a long pause, and
 * usually consists of many chunks.
 */
export interface SpeechChunk {
  /**
   * The audio. The first chunk begins shortly before the detected speech, because the first word
   * may begin softly.
   */
  samples: Buffer;
  /** Whether the user is still speaking at the end of the chunk. */
  isSpeaking: boolean;
  /** How long the user has spoken since the last long pause. */
  spokenMs: number;
  /**
   * The pause after this chunk. After a short pause, the user may continue. A long pause ends the
   * turn.
   */
  pause?: 'short' | 'long';
}

/**
 * Finds the user's turns in the audio of a microphone: each turn begins with speech and ends with a
 * long pause.
 */
export class SpeechDetector {
  /**
   * The latest audio from the microphone. `add` collects the audio here, and returns it only when
   * the sound has lasted long enough to be speech instead of noise.
   */
  private pendingAudio: Buffer[] = [];
  private turnMs = 0;
  private quietMs = 0;
  private spokenMs = 0;
  /**
   * How far the received audio is ahead of real time. After a lost connection, the app sends all
   * missed audio at once, so the audio may be some seconds ahead.
   */
  private aheadMs = 0;
  private lastAddedAt = performance.now();

  /**
   * Adds the next samples from the microphone, and returns the new audio of the user's speech.
   * Returns undefined as long as there is only silence or a short noise, such as a click.
   */
  add(samples: Buffer): SpeechChunk | undefined {
    if (samples.length === 0 || samples.length % 2 === 1) return undefined;
    const durationMs = getDurationMs(samples);
    if (this.isTooFarAhead(durationMs)) return undefined;
    const isSpeaking = getLoudness(samples) >= MIN_SPEECH_LOUDNESS;
    const wasPauseShorter = this.quietMs < SHORT_PAUSE_MS;
    this.pendingAudio.push(samples);
    this.turnMs += durationMs;
    this.quietMs = isSpeaking ? 0 : this.quietMs + durationMs;
    if (isSpeaking) this.spokenMs += durationMs;

    if (this.spokenMs === 0) {
      if (this.turnMs > AUDIO_BEFORE_SPEECH_MS)
        this.turnMs -= getDurationMs(this.pendingAudio.shift()!);
      return undefined;
    }
    const { spokenMs } = this;
    const isFinished = this.quietMs >= LONG_PAUSE_MS || this.turnMs >= MAX_TURN_MS;
    let pause: SpeechChunk['pause'];
    if (isFinished) pause = 'long';
    else if (wasPauseShorter && this.quietMs >= SHORT_PAUSE_MS) pause = 'short';

    const isSpeech = spokenMs >= MIN_SPEECH_MS;
    const audio = isSpeech ? Buffer.concat(this.pendingAudio.splice(0)) : undefined;
    if (isFinished) this.beginNewTurn();
    return audio ? { samples: audio, isSpeaking, spokenMs, pause } : undefined;
  }

  private isTooFarAhead(durationMs: number): boolean {
    const now = performance.now();
    const aheadMs = Math.max(0, this.aheadMs - (now - this.lastAddedAt)) + durationMs;
    if (aheadMs > MAX_BACKLOG_MS) return true;
    this.aheadMs = aheadMs;
    this.lastAddedAt = now;
    return false;
  }

  private beginNewTurn(): void {
    this.pendingAudio = [];
    this.turnMs = 0;
    this.quietMs = 0;
    this.spokenMs = 0;
  }
}
