import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { PassThrough, Readable } from 'node:stream';
import type { UtteranceRecognizer } from './CallSpeechRecognition';
import { EnglishRecognizer } from './EnglishRecognizer';
import { startEnglishRecognition } from './englishRecognition';

const folder = mkdtempSync(join(tmpdir(), 'ombrin-program-'));
const program = join(folder, 'program');
const startLogPath = join(folder, 'starts');
// This script replaces the speech recognition program. The script reads text instead of audio, and
// prints the text in the log format of the real program. If the text is "!", the script fails.
writeFileSync(
  program,
  `#!/bin/sh
echo $$ >> ${startLogPath}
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

const createSound = (...parts: string[]) => Readable.from(parts);

it('recognizes all sounds with one program, one after the other, and rejects if it crashes', async () => {
  const recognizer = new EnglishRecognizer(program);
  const unfinished = new PassThrough();
  const texts = [unfinished, createSound('who ', 'are you'), createSound('')].map((sound) =>
    recognizer.recognize(sound),
  );
  unfinished.write('hello ');
  setTimeout(() => unfinished.end('there'), 50);
  expect(await Promise.all(texts)).toEqual(['hello there', 'who are you', '']);
  expect(readFileSync(startLogPath, 'utf8').trim().split('\n')).toHaveLength(1);
  await expect(recognizer.recognize(createSound('!'))).rejects.toThrow('5');
  expect(recognizer.isClosed).toBe(true);
});

it('resolves to undefined if the program is missing or was closed', async () => {
  expect(
    await new EnglishRecognizer(join(folder, 'missing')).recognize(createSound('hello')),
  ).toBeUndefined();
  const closed = new EnglishRecognizer(program);
  const text = closed.recognize(createSound('hello'));
  closed.close();
  expect(await text).toBeUndefined();
});

it.each([5, 30_000])(
  'returns each word once, including those for adapting to the voice: %d',
  async (size) => {
    const recognition = startEnglishRecognition(program);
    const [a, b, c] = ['a', 'b', 'c'].map((letter) => letter.repeat(size));
    const { signal } = new AbortController();
    const say = (input: UtteranceRecognizer, ...words: string[]) => {
      words.forEach((word) => input.add(Buffer.from(word)));
      return input.recognize(signal);
    };
    const [first, second] = [
      recognition.createUtteranceRecognizer(),
      recognition.createUtteranceRecognizer(),
    ];
    expect(await say(first, a!, b!)).toBe(`${a}${b}`);
    expect(await say(first, c!)).toBe(`${a}${b} ${c}`);
    expect(await say(second, b!)).toBe(b);
    recognition.close();
  },
);
