import fs from 'node:fs';
import path from 'node:path';
import { run as runTests } from 'node:test';
import { tap } from 'node:test/reporters';
import { buildWebApp } from '../scripts/buildWeb';

/**
 * The command-line arguments, such as `crash`. Only journeys whose file names contain one of the
 * arguments run. Without arguments, all journeys run.
 */
const fileFilters = process.argv.slice(2);
const files = fs
  .readdirSync(__dirname)
  .filter((name) => name.endsWith('.journey.ts'))
  .filter((name) => fileFilters.length === 0 || fileFilters.some((filter) => name.includes(filter)))
  .map((name) => path.join(__dirname, name));

/** Timeout for all journeys of a file. On a busy machine, a single journey takes minutes. */
const TEST_FILE_TIMEOUT_MS = 900_000;

/** Runs journeys. Resolves to the files in which a journey has failed. */
const runJourneys = (journeyFiles: string[], concurrency: number): Promise<string[]> =>
  new Promise((resolve) => {
    const failed = new Set<string>();
    const output = runTests({ files: journeyFiles, concurrency, timeout: TEST_FILE_TIMEOUT_MS })
      .on('test:fail', ({ file }) => failed.add(file ?? journeyFiles[0]!))
      .compose(tap);
    output.on('end', () => resolve([...failed])).pipe(process.stdout, { end: false });
  });

async function main(): Promise<void> {
  await buildWebApp();
  const failed = await runJourneys(files, 3);
  if (failed.length === 0) return;
  // Three browsers at once can overload a busy machine, so run failed files again, one at a time.
  console.log(
    `\nRunning again, one at a time: ${failed.map((file) => path.basename(file)).join(', ')}`,
  );
  const failedAgain = await runJourneys(failed, 1);
  if (failedAgain.length > 0) process.exitCode = 1;
}

main().catch((error: Error) => {
  console.error(error.message);
  process.exitCode = 1;
});
