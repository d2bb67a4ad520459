import fs from 'node:fs';
import path from 'node:path';
import { run as runTests } from 'node:test';
import { tap } from 'node:test/reporters';
import { buildWeb } from '../scripts/buildWeb';

/** Every journey, or those whose file names hold one of the given words. */
const wanted = process.argv.slice(2);
const files = fs
  .readdirSync(__dirname)
  .filter((name) => name.endsWith('.journey.ts'))
  .filter((name) => wanted.length === 0 || wanted.some((word) => name.includes(word)))
  .map((name) => path.join(__dirname, name));

/** For all journeys of a file together: on a busy machine each of them takes minutes. */
const PATIENCE = 900_000;

/** Resolves to the files in which something failed. */
const travel = (journeys: string[], concurrency: number): Promise<string[]> =>
  new Promise((resolve) => {
    const failed = new Set<string>();
    const output = runTests({ files: journeys, concurrency, timeout: PATIENCE })
      .on('test:fail', ({ file }) => failed.add(file ?? journeys[0]!))
      .compose(tap);
    output.on('end', () => resolve([...failed])).pipe(process.stdout, { end: false });
  });

async function main(): Promise<void> {
  await buildWeb();
  const failed = await travel(files, 3);
  if (failed.length === 0) return;
  // Three browsers at once can be too much for a busy machine; a real fault fails alone, too.
  console.log(`\nAgain, one by one: ${failed.map((file) => path.basename(file)).join(', ')}`);
  if ((await travel(failed, 1)).length > 0) process.exitCode = 1;
}

main().catch((error: Error) => {
  console.error(error.message);
  process.exitCode = 1;
});
