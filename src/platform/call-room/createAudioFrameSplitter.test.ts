import { createAudioFrameSplitter } from './createAudioFrameSplitter';

/** One second of a 200 Hz tone at the given sample rate. */
const createTone = (sampleRate: number) =>
  Float32Array.from({ length: sampleRate }, (_, index) =>
    Math.sin((2 * Math.PI * 200 * index) / sampleRate),
  );

it.each([8_000, 16_000, 44_100, 48_000])(
  'converts one second at %i samples per second to ten frames and keeps the pitch',
  (sampleRate) => {
    const frames: Int16Array[] = [];
    const cutFrames = createAudioFrameSplitter((frame) => frames.push(frame));
    const tone = createTone(sampleRate);
    for (let start = 0; start < tone.length; start += 441) {
      cutFrames(tone.subarray(start, start + 441), sampleRate);
    }
    expect(frames.map(({ length }) => length)).toEqual(Array(10).fill(1600));
    const samples = frames.flatMap((frame) => [...frame]);
    const waves = samples.filter((sample, i) => sample >= 0 && (samples[i - 1] ?? 0) < 0);
    expect(waves).toHaveLength(199);
    expect(Math.max(...samples)).toBeGreaterThan(32_000);
  },
);
