import { SpeechDetector } from './SpeechDetector';
import type { SpeechChunk } from './SpeechDetector';

/** Creates a tenth of a second of audio. */
const createAudio = (level: number) => {
  const samples = Buffer.alloc(3200);
  for (let offset = 0; offset < samples.length; offset += 4) samples.writeInt16LE(level, offset);
  return samples;
};
const [speech, silence] = [createAudio(3000), createAudio(0)];

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/**
 * Passes audio to the detector. Each character stands for a tenth of a second: "w" for speech, "."
 * for silence.
 */
function addSounds(detector: SpeechDetector, sound: string): SpeechChunk[] {
  return [...sound].flatMap((character) => {
    jest.advanceTimersByTime(100);
    return detector.add(character === 'w' ? speech : silence) ?? [];
  });
}

it('returns all speech once, with its pauses, and ignores clicks', () => {
  const chunks = addSounds(new SpeechDetector(), '......wwww..wwww....ww.......w.......');
  const pauses = chunks.filter(({ pause }) => pause);
  expect(pauses.map(({ pause, spokenMs }) => [pause, spokenMs])).toEqual([
    ['short', 800],
    ['short', 1000],
    ['long', 1000],
  ]);
  // The chunks include a little audio from before the first word.
  const sound = Buffer.concat(chunks.map(({ samples }) => samples));
  expect(
    sound.equals(
      Buffer.concat(
        [...'...wwww..wwww....ww......'].map((character) => (character === 'w' ? speech : silence)),
      ),
    ),
  ).toBe(true);
});

it('drops audio that arrives much faster than real time, but accepts what a lost connection has delayed', () => {
  const detector = new SpeechDetector();
  jest.advanceTimersByTime(15_000);
  const addAtOnce = (count: number) =>
    Array.from({ length: count }, () => detector.add(speech)).filter(Boolean).length;
  expect(addAtOnce(150)).toBe(149);
  expect(addAtOnce(10_000)).toBe(50);
  expect(addSounds(detector, 'ww')).toHaveLength(2);
});
