import { wrapSamples } from '../speech/wave';

const rate = 16_000;
/** From this root mean square on, of 32,767, somebody speaks. */
const speechLevel = 300;
/** This long a pause may end what the user says, and this long a one does. */
const shortPauseMs = 300;
const pauseMs = 600;
/** A click is no word. */
const shortestSpeechMs = 200;
/** Some rooms are never quiet. */
const longestTurnMs = 30_000;
/** Words begin more softly than they are noticed. */
const onsetMs = 300;
/** A network that was held up brings at once what was said meanwhile. Nobody speaks faster. */
const longestDelayMs = 6000;

const getLength = (samples: Buffer) => (samples.length / 2 / rate) * 1000;

function getLevel(samples: Buffer): number {
  let sum = 0;
  for (let at = 0; at < samples.length; at += 2) sum += samples.readInt16LE(at) ** 2;
  return Math.sqrt(sum / (samples.length / 2));
}

/** What the user has said since the last long pause. */
export interface Turn {
  /** A sound file. */
  wave: Buffer;
  /** How long the user has spoken in the whole call: it grows when more is said. */
  saidMs: number;
  /** Otherwise the user may still go on. */
  isOver: boolean;
}

/** Finds in the sound of a microphone what the user says from one pause to the next. */
export class Ear {
  private sound: Buffer[] = [];
  private lengthMs = 0;
  private quietMs = 0;
  /** How long the user has spoken since the last pause. */
  spokenMs = 0;
  private saidMs = 0;
  /** How much more sound has come than time has passed. */
  private aheadMs = 0;
  private tookAt = performance.now();

  /** Takes the next samples, and gives what was said as soon as that may be all, and when it is. */
  take(samples: Buffer): Turn | undefined {
    if (samples.length === 0 || samples.length % 2 === 1) return undefined;
    const length = getLength(samples);
    if (this.isTooFast(length)) return undefined;
    const isSpeech = getLevel(samples) >= speechLevel;
    const wasShort = this.quietMs < shortPauseMs;
    this.sound.push(samples);
    this.lengthMs += length;
    this.quietMs = isSpeech ? 0 : this.quietMs + length;
    if (isSpeech) {
      this.spokenMs += length;
      this.saidMs += length;
    }

    if (this.spokenMs === 0) {
      if (this.lengthMs > onsetMs) this.lengthMs -= getLength(this.sound.shift()!);
      return undefined;
    }
    const isOver = this.quietMs >= pauseMs || this.lengthMs >= longestTurnMs;
    const mayBeOver = isOver || (wasShort && this.quietMs >= shortPauseMs);
    const { saidMs } = this;
    const turn =
      mayBeOver && this.spokenMs >= shortestSpeechMs
        ? { wave: wrapSamples(Buffer.concat(this.sound), rate), saidMs, isOver }
        : undefined;
    if (isOver) this.forget();
    return turn;
  }

  private isTooFast(length: number): boolean {
    const now = performance.now();
    const aheadMs = Math.max(0, this.aheadMs - (now - this.tookAt)) + length;
    if (aheadMs > longestDelayMs) return true;
    this.aheadMs = aheadMs;
    this.tookAt = now;
    return false;
  }

  private forget(): void {
    this.sound = [];
    this.lengthMs = 0;
    this.quietMs = 0;
    this.spokenMs = 0;
  }
}
