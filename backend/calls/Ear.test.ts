import { Ear } from './Ear';
import type { Turn } from './Ear';
import { TurnHearing } from './TurnHearing';

/** A tenth of a second. */
const frame = (level: number) => {
  const samples = Buffer.alloc(3200);
  for (let at = 0; at < samples.length; at += 4) samples.writeInt16LE(level, at);
  return samples;
};
const [word, quiet] = [frame(3000), frame(0)];
const seconds = ({ wave }: Turn) => (wave.length - 44) / 32_000;

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/** Each letter is a tenth of a second: "w" of speech, "." of silence. */
function say(ear: Ear, sound: string): Turn[] {
  return [...sound].flatMap((letter) => {
    jest.advanceTimersByTime(100);
    return ear.take(letter === 'w' ? word : quiet) ?? [];
  });
}

it('tells of a pause that may be the end, and of the end', () => {
  const turns = say(new Ear(), '......wwww..wwww....ww.......w.......');
  expect(turns.map(({ isOver, saidMs }) => [isOver, saidMs])).toEqual([
    [false, 800],
    [false, 1000],
    [true, 1000],
  ]);
  // With a little of what came before the first word.
  expect(seconds(turns[2]!)).toBeCloseTo(2.5, 1);
});

it('drops what comes faster than anybody speaks, and takes what a network has held up', () => {
  const ear = new Ear();
  jest.advanceTimersByTime(5000);
  const comeAtOnce = (count: number) => {
    for (let at = 0; at < count; at += 1) ear.take(word);
  };
  comeAtOnce(50);
  expect(ear.spokenMs).toBe(5000);
  comeAtOnce(10_000);
  expect(ear.spokenMs).toBe(6000);
  say(ear, 'ww');
  expect(ear.spokenMs).toBe(6200);
});

describe('hearing', () => {
  const turn = (saidMs: number, isOver: boolean): Turn => ({
    wave: Buffer.from(String(saidMs)),
    saidMs,
    isOver,
  });
  let asked: { wave: string; answer: (words: string) => void }[];
  let hearing: TurnHearing;
  beforeEach(() => {
    asked = [];
    hearing = new TurnHearing(
      (wave) => new Promise((answer) => asked.push({ wave: String(wave), answer })),
    );
  });
  const settle = () => jest.advanceTimersByTimeAsync(0);

  it('begins in the pause, and once is enough', async () => {
    hearing.hearEarly(turn(800, false));
    const words = hearing.hear(turn(800, true));
    await settle();
    asked[0]!.answer('Hello');
    expect(await words).toBe('Hello');
    expect(asked).toHaveLength(1);
  });

  it('begins anew when the user goes on, one turn at a time', async () => {
    hearing.hearEarly(turn(800, false));
    hearing.hearEarly(turn(1000, false));
    const words = [hearing.hear(turn(1200, true)), hearing.hear(turn(1500, true))];
    const order: string[] = [];
    for (let at = 0; at < 3; at += 1) {
      await settle();
      expect(asked).toHaveLength(at + 1);
      order.push(asked[at]!.wave);
      asked[at]!.answer(`Words ${at}`);
    }
    expect(order).toEqual(['800', '1200', '1500']);
    expect(await Promise.all(words)).toEqual(['Words 1', 'Words 2']);
  });
});
