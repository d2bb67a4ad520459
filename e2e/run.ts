import fs from 'node:fs';
import path from 'node:path';
import { run as runTests } from 'node:test';
import { tap } from 'node:test/reporters';

/** Every journey, or those whose file names hold one of the given words. */
const wanted = process.argv.slice(2);
const files = fs
  .readdirSync(__dirname)
  .filter((name) => name.endsWith('.journey.ts'))
  .filter((name) => wanted.length === 0 || wanted.some((word) => name.includes(word)))
  .map((name) => path.join(__dirname, name));

runTests({ files, concurrency: 3, timeout: 240_000 })
  .on('test:fail', () => {
    process.exitCode = 1;
  })
  .compose(tap)
  .pipe(process.stdout);
