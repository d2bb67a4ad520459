import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { babble } from './babble';
import { EnglishHearing } from './EnglishHearing';

const folder = mkdtempSync(join(tmpdir(), 'ombrin-program-'));
const program = join(folder, 'program');
const starts = join(folder, 'starts');
/** Speaks as the real one does. It dies of its third recording. */
writeFileSync(
  program,
  `#!/bin/sh
echo $$ >> ${starts}
for option; do [ "$last" = -ctl ] && list=$option; last=$option; done
while read name; do
  [ "$name" = 3 ] && exit 5
  echo "INFO: batch.c(729): Decoding '$name'" >&2
  echo "hello number $name ($name -1234)" >&2
  echo "$name done --------" >&2
done < "$list"
`,
  { mode: 0o700 },
);
const wave = babble('Hello', 'f001');
afterAll(() => rmSync(folder, { recursive: true }));

it('keeps one program at work, and says when that has died', async () => {
  const hearing = new EnglishHearing(program);
  expect(await hearing.hear(wave)).toBe('hello number 1');
  expect(await hearing.hear(wave)).toBe('hello number 2');
  expect(readFileSync(starts, 'utf8').trim().split('\n')).toHaveLength(1);
  await expect(hearing.hear(wave)).rejects.toThrow('5');
  expect(hearing.isOver).toBe(true);
});

it('hears no words without its program, or after its end', async () => {
  expect(await new EnglishHearing(join(folder, 'missing')).hear(wave)).toBeUndefined();
  const closed = new EnglishHearing(program);
  const words = closed.hear(wave);
  closed.close();
  expect(await words).toBeUndefined();
});
