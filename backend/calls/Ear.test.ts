/*
 * Feeds Ear made-up frames under a fake clock, since Ear compares the length of the sound with the
 * time that has passed.
 */
import { Ear } from './Ear';
import type { Heard } from './Ear';

/** A tenth of a second. */
const frame = (level: number) => {
  const samples = Buffer.alloc(3200);
  // Fills every other 16-bit sample, so a level of 3000 gives a root mean square of about 2121,
  // well above the 300 that counts as speech.
  for (let at = 0; at < samples.length; at += 4) samples.writeInt16LE(level, at);
  return samples;
};
const [word, quiet] = [frame(3000), frame(0)];

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/** Each letter is a tenth of a second: "w" of speech, "." of silence. */
function say(ear: Ear, sound: string): Heard[] {
  return [...sound].flatMap((letter) => {
    jest.advanceTimersByTime(100);
    return ear.take(letter === 'w' ? word : quiet) ?? [];
  });
}

it('gives all that is said once, and tells of its pauses; a click is nothing', () => {
  const heard = say(new Ear(), '......wwww..wwww....ww.......w.......');
  const pauses = heard.filter(({ pause }) => pause);
  // The gap of 200 ms is no pause. After 800 ms of speech the third quiet frame makes a short
  // pause, and after two more words the third and sixth make a short and a long one.
  expect(pauses.map(({ pause, spokenMs }) => [pause, spokenMs])).toEqual([
    ['short', 800],
    ['short', 1000],
    ['long', 1000],
  ]);
  // With a little of what came before the first word.
  const sound = Buffer.concat(heard.map(({ samples }) => samples));
  expect(
    sound.equals(
      Buffer.concat([...'...wwww..wwww....ww......'].map((l) => (l === 'w' ? word : quiet))),
    ),
  ).toBe(true);
});

it('drops what comes faster than anybody speaks, and takes what a broken line has held up', () => {
  const ear = new Ear();
  jest.advanceTimersByTime(15_000);
  const comeAtOnce = (count: number) =>
    Array.from({ length: count }, () => ear.take(word)).filter(Boolean).length;
  // The first frame is held back as a possible click, hence 149. Another 50 frames reach the limit
  // of 20 seconds ahead.
  expect(comeAtOnce(150)).toBe(149);
  expect(comeAtOnce(10_000)).toBe(50);
  expect(say(ear, 'ww')).toHaveLength(2);
});
