const rate = 16_000;
/** From this root mean square on, of 32,767, somebody speaks. */
const speechLevel = 300;
/** This long a pause may end what the user says, and this long a one does. */
const shortPauseMs = 300;
const longPauseMs = 600;
/** A click is no word. */
const shortestSpeechMs = 200;
/** Some rooms are never quiet. */
const longestTurnMs = 30_000;
/** Words begin more softly than they are noticed. */
const onsetMs = 300;
/** A line that was broken brings at once what was said meanwhile. Nobody speaks faster. */
const longestDelayMs = 20_000;

const getLength = (samples: Buffer) => (samples.length / 2 / rate) * 1000;

function getLevel(samples: Buffer): number {
  let sum = 0;
  for (let at = 0; at < samples.length; at += 2) sum += samples.readInt16LE(at) ** 2;
  return Math.sqrt(sum / (samples.length / 2));
}

/** A piece of what the user says from one long pause to the next. */
export interface Heard {
  /** The first piece holds a little of what came before the first word. */
  samples: Buffer;
  /** Whether the user speaks on at its end. */
  isSpeech: boolean;
  /** How long the user has spoken since the last long pause. */
  spokenMs: number;
  /** The user may have finished, or has. */
  pause?: 'short' | 'long';
}

/** Finds in the sound of a microphone what the user says. */
export class Ear {
  /** What nobody was given yet. */
  private sound: Buffer[] = [];
  private lengthMs = 0;
  private quietMs = 0;
  private spokenMs = 0;
  /** How much more sound has come than time has passed. */
  private aheadMs = 0;
  private tookAt = performance.now();

  /** Takes the next samples, and gives what they are part of once that is more than a click. */
  take(samples: Buffer): Heard | undefined {
    if (samples.length === 0 || samples.length % 2 === 1) return undefined;
    const length = getLength(samples);
    if (this.isTooFast(length)) return undefined;
    const isSpeech = getLevel(samples) >= speechLevel;
    const wasShort = this.quietMs < shortPauseMs;
    this.sound.push(samples);
    this.lengthMs += length;
    this.quietMs = isSpeech ? 0 : this.quietMs + length;
    if (isSpeech) this.spokenMs += length;

    if (this.spokenMs === 0) {
      if (this.lengthMs > onsetMs) this.lengthMs -= getLength(this.sound.shift()!);
      return undefined;
    }
    const isOver = this.quietMs >= longPauseMs || this.lengthMs >= longestTurnMs;
    const mayBeOver = wasShort && this.quietMs >= shortPauseMs;
    const pause = isOver ? 'long' : mayBeOver ? 'short' : undefined;
    const { spokenMs } = this;
    const sound = spokenMs >= shortestSpeechMs && Buffer.concat(this.sound.splice(0));
    if (isOver) this.forget();
    return sound ? { samples: sound, isSpeech, spokenMs, pause } : undefined;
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
