import { createFrameCutter } from './createFrameCutter';

/** A second of a tone, as a microphone of that rate gives it. */
const listen = (sampleRate: number) =>
  Float32Array.from({ length: sampleRate }, (_, at) =>
    Math.sin((2 * Math.PI * 200 * at) / sampleRate),
  );

it.each([8_000, 16_000, 44_100, 48_000])(
  'makes ten equal frames of a second at %i samples, and keeps its pitch',
  (sampleRate) => {
    const frames: Int16Array[] = [];
    const cut = createFrameCutter((frame) => frames.push(frame));
    const sound = listen(sampleRate);
    for (let at = 0; at < sound.length; at += 441) cut(sound.subarray(at, at + 441), sampleRate);
    expect(frames.map(({ length }) => length)).toEqual(Array(10).fill(1600));
    const samples = frames.flatMap((frame) => [...frame]);
    const waves = samples.filter((sample, at) => sample >= 0 && (samples[at - 1] ?? 0) < 0);
    expect(waves).toHaveLength(199);
    expect(Math.max(...samples)).toBeGreaterThan(32_000);
  },
);
