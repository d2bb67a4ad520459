import { wrapSamples } from '../speech/wave';

const rate = 16_000;
/** From this root mean square on, of 32,767, somebody speaks. */
const speechLevel = 300;
const pauseMs = 600;
/** A click is no word. */
const shortestSpeechMs = 200;
/** Some rooms are never quiet. */
const longestTurnMs = 30_000;
/** Words begin more softly than they are noticed. */
const onsetMs = 300;

const getLength = (samples: Buffer) => (samples.length / 2 / rate) * 1000;

function getLevel(samples: Buffer): number {
  let sum = 0;
  for (let at = 0; at < samples.length; at += 2) sum += samples.readInt16LE(at) ** 2;
  return Math.sqrt(sum / (samples.length / 2));
}

/** Finds in the sound of a microphone what the user says from one pause to the next. */
export class Ear {
  private sound: Buffer[] = [];
  private quietMs = 0;
  /** How long the user has spoken since the last pause. */
  spokenMs = 0;

  /** Takes the next samples, and gives a sound file once the user has said something. */
  take(samples: Buffer): Buffer | undefined {
    if (samples.length === 0 || samples.length % 2 === 1) return undefined;
    const isSpeech = getLevel(samples) >= speechLevel;
    this.sound.push(samples);
    this.quietMs = isSpeech ? 0 : this.quietMs + getLength(samples);
    if (isSpeech) this.spokenMs += getLength(samples);

    const length = this.sound.reduce((sum, part) => sum + getLength(part), 0);
    if (this.spokenMs === 0) {
      if (length > onsetMs) this.sound.shift();
      return undefined;
    }
    if (this.quietMs < pauseMs && length < longestTurnMs) return undefined;
    const turn = this.spokenMs < shortestSpeechMs ? undefined : Buffer.concat(this.sound);
    this.sound = [];
    this.quietMs = 0;
    this.spokenMs = 0;
    return turn && wrapSamples(turn, rate);
  }
}
