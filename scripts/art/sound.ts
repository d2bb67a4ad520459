import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { createWaveFromFloats } from '../../backend/speech/wave';

const RATE = 22_050;
const SECONDS = 0.4;

/** In hertz, one after the other. */
const TONES = [523.25, 392];

/** Fades each tone in within 10 ms and then out, to avoid clicks. */
function computeSample(time: number, tone: number, start: number): number {
  const age = time - start;
  if (age < 0) return 0;
  const loudness =
    Math.min(1, age / 0.01) * Math.exp(-age * 14) * Math.min(1, (SECONDS - time) / 0.05);
  const turns = 2 * Math.PI * tone * age;
  return loudness * (Math.sin(turns) + 0.15 * Math.sin(2 * turns));
}

/** Generates the sound for the end of a call: `npx tsx scripts/art/sound.ts`. */
const folder = join(__dirname, '..', '..', 'assets', 'call');
const samples = Float32Array.from({ length: RATE * SECONDS }, (_, at) => {
  const time = at / RATE;
  return 0.3 * TONES.reduce((sum, tone, index) => sum + computeSample(time, tone, index * 0.17), 0);
});
mkdirSync(folder, { recursive: true });
writeFileSync(join(folder, 'ended.wav'), createWaveFromFloats(samples, RATE));
