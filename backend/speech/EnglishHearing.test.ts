import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { PassThrough, Readable } from 'node:stream';
import type { Listening } from './CallHearing';
import { EnglishHearing } from './EnglishHearing';
import { openEnglish } from './openEnglish';

const folder = mkdtempSync(join(tmpdir(), 'ombrin-program-'));
const program = join(folder, 'program');
const starts = join(folder, 'starts');
/** Speaks as the real one does, and hears text. It dies of "!". */
writeFileSync(
  program,
  `#!/bin/sh
echo $$ >> ${starts}
for option; do
  [ "$last" = -ctl ] && list=$option
  [ "$last" = -cepdir ] && folder=$option
  last=$option
done
while read name; do
  heard=$(cat "$folder/$name.raw")
  [ "$heard" = ! ] && exit 5
  echo "INFO: batch.c(729): Decoding '$name'" >&2
  [ -n "$heard" ] && echo "$heard ($name -1234)" >&2
  echo "$name done --------" >&2
done < "$list"
`,
  { mode: 0o700 },
);
afterAll(() => rmSync(folder, { recursive: true }));

const say = (...parts: string[]) => Readable.from(parts);

it('keeps one program at work, one sound after the other, and says when that has died', async () => {
  const hearing = new EnglishHearing(program);
  const unfinished = new PassThrough();
  const words = [unfinished, say('who ', 'are you'), say('')].map((sound) => hearing.hear(sound));
  unfinished.write('hello ');
  setTimeout(() => unfinished.end('there'), 50);
  expect(await Promise.all(words)).toEqual(['hello there', 'who are you', '']);
  expect(readFileSync(starts, 'utf8').trim().split('\n')).toHaveLength(1);
  await expect(hearing.hear(say('!'))).rejects.toThrow('5');
  expect(hearing.isOver).toBe(true);
});

it('hears no words without its program, or after its end', async () => {
  expect(await new EnglishHearing(join(folder, 'missing')).hear(say('hello'))).toBeUndefined();
  const closed = new EnglishHearing(program);
  const words = closed.hear(say('hello'));
  closed.close();
  expect(await words).toBeUndefined();
});

it.each([5, 30_000])(
  'gives each word once, also those by which it learns the voice: %d',
  async (size) => {
    const hearing = openEnglish(program);
    const [a, b, c] = ['a', 'b', 'c'].map((letter) => letter.repeat(size));
    const { signal } = new AbortController();
    const say = (sound: Listening, ...words: string[]) => {
      words.forEach((word) => sound.take(Buffer.from(word)));
      return sound.understand(signal);
    };
    const [first, second] = [hearing.listen(), hearing.listen()];
    expect(await say(first, a!, b!)).toBe(`${a}${b}`);
    expect(await say(first, c!)).toBe(`${a}${b} ${c}`);
    expect(await say(second, b!)).toBe(b);
    hearing.close();
  },
);
