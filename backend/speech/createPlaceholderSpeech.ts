import { createHash } from 'node:crypto';
import { createWavFileFromFloatSamples } from './wavFile';

const SAMPLE_RATE = 16_000;
/** After this many samples, the sound moves one small step towards the next vowel. */
const SAMPLES_BETWEEN_TONE_CHANGES = 80;

/** The three resonance frequencies of each vowel, in hertz. */
const vowelFrequencies: Record<string, [number, number, number]> = {
  a: [780, 1250, 2550],
  e: [480, 1950, 2550],
  i: [310, 2250, 3000],
  o: [500, 900, 2450],
  u: [340, 850, 2300],
};
const vowelResonances = Object.values(vowelFrequencies);

const SYLLABLE_OR_PAUSE_PATTERN =
  /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}]|[aeiouyà-öø-ý]+|\d|[.,!?…;:，。！？、；：\n]+/giu;

interface SyllableOrPause {
  resonances?: [number, number, number];
  seconds: number;
}

/** Converts each written syllable to a sound, and each punctuation mark to a pause. */
function toSounds(text: string): SyllableOrPause[] {
  const sounds = (text.match(SYLLABLE_OR_PAUSE_PATTERN) ?? []).map((part): SyllableOrPause => {
    if (/^[^\p{L}\p{N}]/u.test(part)) return { seconds: 0.28 };
    const code = part.codePointAt(0) ?? 0;
    const mouth =
      vowelFrequencies[part[0]?.toLowerCase() ?? ''] ??
      vowelResonances[code % vowelResonances.length];
    return { resonances: mouth, seconds: 0.17 + (code % 5) * 0.015 };
  });
  return sounds.some(({ resonances }) => resonances)
    ? sounds
    : [{ resonances: vowelFrequencies.a, seconds: 0.5 }];
}

/** Returns a different pitch for each voice. Voices whose names begin with "m" are lower. */
function getPitch(voice: string): number {
  const [index = 0] = createHash('sha256').update(voice).digest();
  return voice.startsWith('m') ? 92 + (index / 255) * 50 : 175 + (index / 255) * 75;
}

/**
 * Creates a filter that amplifies the frequencies around the one set with `tune`. `width` is the
 * bandwidth in hertz.
 */
function createResonanceFilter(width: number) {
  const fade = Math.exp((-Math.PI * width) / SAMPLE_RATE);
  let [last, beforeLast, ringing] = [0, 0, 0];
  return {
    tune(frequency: number) {
      ringing = 2 * fade * Math.cos((2 * Math.PI * frequency) / SAMPLE_RATE);
    },
    pass(sample: number): number {
      const damping = fade * fade;
      const next = (1 - ringing + damping) * sample + ringing * last - damping * beforeLast;
      [last, beforeLast] = [next, last];
      return next;
    },
  };
}

/**
 * Creates speech-like sounds without words, as a substitute for synthesized speech. Their length
 * and intonation match the text.
 */
export function createPlaceholderSpeech(text: string, voice: string): Buffer {
  const pitch = getPitch(voice);
  const size = voice.startsWith('m') ? 1 : 1.14;
  const isQuestion = /[?？]\s*$/.test(text);
  const sounds = toSounds(text);
  const total = sounds.reduce((sum, { seconds }) => sum + Math.round(seconds * SAMPLE_RATE), 0);
  const samples = new Float32Array(total);
  const resonances = [70, 100, 160].map(createResonanceFilter);
  const tones = [...(vowelFrequencies.a ?? [])];
  let [sampleIndex, phase, peak] = [0, 0, 0];

  sounds.forEach(({ resonances: mouth, seconds }, index) => {
    const length = Math.round(seconds * SAMPLE_RATE);
    const progress = index / sounds.length;
    const lift = isQuestion && progress > 0.8 ? 1.3 : 1.08 - progress * 0.16;
    const accent = 1 + 0.1 * Math.sin(index * 1.9);
    for (let i = 0; i < length; i++, sampleIndex++) {
      if (i % SAMPLES_BETWEEN_TONE_CHANGES === 0) {
        resonances.forEach((resonance, index) => {
          // Move gradually from one vowel to the next, as in human speech.
          const tone = tones[index] ?? 0;
          tones[index] = tone + ((mouth?.[index] ?? tone) - tone) * 0.25;
          resonance.tune((tones[index] ?? 0) * size);
        });
      }
      phase = (phase + (pitch * lift * accent) / SAMPLE_RATE) % 1;
      const breath = mouth ? Math.sin((Math.PI * i) / length) ** 0.7 : 0;
      const source = (1 - 2 * phase) * breath;
      const sample = resonances.reduce((sound, resonance) => resonance.pass(sound), source);
      samples[sampleIndex] = sample;
      peak = Math.max(peak, Math.abs(sample));
    }
  });
  return createWavFileFromFloatSamples(
    samples.map((sample) => (sample / (peak || 1)) * 0.6),
    SAMPLE_RATE,
  );
}
