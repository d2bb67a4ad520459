import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { createWavFileFromFloatSamples } from '../../backend/speech/wavFile';

const SAMPLE_RATE = 22_050;
const DURATION_S = 0.4;

/** Frequencies of the two tones in hertz, in the order in which they play. */
const TONE_FREQUENCIES = [523.25, 392];

/**
 * Returns the value of the sound wave at `time`, for a tone that begins at `start`. The tone fades
 * in and out, because a sudden start or end would click.
 */
function computeSample(time: number, tone: number, start: number): number {
  const age = time - start;
  if (age < 0) return 0;
  const loudness =
    Math.min(1, age / 0.01) * Math.exp(-age * 14) * Math.min(1, (DURATION_S - time) / 0.05);
  const turns = 2 * Math.PI * tone * age;
  return loudness * (Math.sin(turns) + 0.15 * Math.sin(2 * turns));
}

// This script generates the sound for the end of a call: `npx tsx scripts/art/sound.ts`.
const folder = join(__dirname, '..', '..', 'assets', 'call');
const samples = Float32Array.from({ length: SAMPLE_RATE * DURATION_S }, (_, at) => {
  const time = at / SAMPLE_RATE;
  return (
    0.3 *
    TONE_FREQUENCIES.reduce((sum, tone, index) => sum + computeSample(time, tone, index * 0.17), 0)
  );
});
mkdirSync(folder, { recursive: true });
writeFileSync(join(folder, 'ended.wav'), createWavFileFromFloatSamples(samples, SAMPLE_RATE));
