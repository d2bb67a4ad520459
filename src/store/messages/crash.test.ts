/*
 * Starts eight writer processes one after another, kills each with SIGKILL, and then compares what
 * they reported on stdout with what the database holds. All runs get the same folder, so each
 * later run starts on what a killed one left behind. The setup must write the stub module and the
 * path mapping into that folder first, because the writers load their modules through them.
 */
import { spawn } from 'node:child_process';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { testDatabaseSettings } from '@/platform/database/testing';
import { closeDatabase } from '../db/connection';
import { getAll } from '../db/runSql';

const folder = mkdtempSync(join(tmpdir(), 'ombrin-crash-'));
/**
 * Absolute, because the `tsconfig.json` that uses these paths lies in the temporary folder.
 */
const inSource = (path: string) => [resolve('src', path)];

/**
 * The process that stores messages loads `nothing.ts` instead of modules that would slow down its
 * start.
 */
beforeAll(() => {
  writeFileSync(
    join(folder, 'nothing.ts'),
    `const write = () => undefined;
    export const logger = { log: write, warning: write, error: write };
    export const reportError = write;
    export const reloadAppAsync = write;
    export const isWeb = false;`,
  );
  const paths = {
    '@/platform/database': inSource('platform/database/testing.ts'),
    '@/platform/tab-lock': inSource('platform/tab-lock/index.native.ts'),
    '@/platform/device': [join(folder, 'nothing.ts')],
    '@/core/diagnostics': [join(folder, 'nothing.ts')],
    expo: [join(folder, 'nothing.ts')],
    '@/*': inSource('*'),
  };
  writeFileSync(join(folder, 'tsconfig.json'), JSON.stringify({ compilerOptions: { paths } }));
});
afterAll(async () => {
  await closeDatabase();
  rmSync(folder, { recursive: true });
});

/**
 * Starts a process that writes messages, kills it after some milliseconds, and returns the batches
 * that it reported as stored.
 */
const writeAndKill = (run: string, lifetime: number): Promise<string[]> =>
  new Promise((resolveBatches) => {
    const writer = spawn(
      process.execPath,
      ['--import', 'tsx', resolve(__dirname, 'testing/writer.ts'), folder, run],
      {
        env: { ...process.env, TSX_TSCONFIG_PATH: join(folder, 'tsconfig.json') },
        stdio: ['ignore', 'pipe', 'inherit'],
      },
    );
    let output = '';
    // The lifetime counts from the first output, so that the start of Node.js does not use it up.
    writer.stdout.once('data', () => setTimeout(() => writer.kill('SIGKILL'), lifetime));
    writer.stdout.on('data', (data) => (output += String(data)));
    // Drops the first line and whatever follows the last line break, which may be a line cut off
    // by the kill: "a\nb 200\nc 2" gives only "b 200".
    writer.on('close', () => resolveBatches(output.split('\n').slice(1, -1)));
  });

it('keeps all stored batches, and no incomplete ones, after the process is killed', async () => {
  const reportedBatches: string[] = [];
  // Let each process run longer than the previous one. The first processes are killed while they
  // open the file.
  for (let run = 0; run < 8; run += 1) {
    const batches = await writeAndKill(`run${run}`, (run + Math.random()) * 25);
    reportedBatches.push(...batches);
  }

  testDatabaseSettings.folder = folder;
  const stored = await getAll<{ chat_id: string; count: number }>(
    'SELECT chat_id, COUNT(*) AS count FROM messages GROUP BY chat_id',
  );
  const storedBatches = stored.map(({ chat_id, count }) => `${chat_id} ${count}`);
  // Without any reports, the next check would pass without testing anything.
  expect(reportedBatches).not.toHaveLength(0);
  // The reverse is allowed: a process can be killed after storing a batch but before reporting it.
  expect(reportedBatches.filter((batch) => !storedBatches.includes(batch))).toEqual([]);
  // A count such as 57 means that a batch was stored partly. The space in the pattern keeps 1200
  // from matching as 200.
  expect(storedBatches.filter((batch) => !/ (1|200)$/.test(batch))).toEqual([]);
}, 60_000);
