import { spawn } from 'node:child_process';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { testDatabases } from '@/platform/database/testing';
import { closeDatabase, getAll } from '../db/connection';

const folder = mkdtempSync(join(tmpdir(), 'ombrin-crash-'));
const source = (path: string) => [resolve('src', path)];

/** The writer runs without the app around it: what it does not need is not loaded. */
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
    '@/platform/database': source('platform/database/testing.ts'),
    '@/platform/tab-lock': source('platform/tab-lock/index.native.ts'),
    '@/platform/device': [join(folder, 'nothing.ts')],
    '@/core/diagnostics': [join(folder, 'nothing.ts')],
    expo: [join(folder, 'nothing.ts')],
    '@/*': source('*'),
  };
  writeFileSync(join(folder, 'tsconfig.json'), JSON.stringify({ compilerOptions: { paths } }));
});
afterAll(async () => {
  await closeDatabase();
  rmSync(folder, { recursive: true });
});

/** Kills a writer some time after its begin and answers what it had told as stored. */
const writeAndKill = (run: string, lifetime: number): Promise<string[]> =>
  new Promise((settle) => {
    const writer = spawn(
      process.execPath,
      ['--import', 'tsx', resolve(__dirname, 'testing/writer.ts'), folder, run],
      {
        env: { ...process.env, TSX_TSCONFIG_PATH: join(folder, 'tsconfig.json') },
        stdio: ['ignore', 'pipe', 'inherit'],
      },
    );
    let told = '';
    writer.stdout.once('data', () => setTimeout(() => writer.kill('SIGKILL'), lifetime));
    writer.stdout.on('data', (data) => (told += String(data)));
    writer.on('close', () => settle(told.split('\n').slice(1, -1)));
  });

it('has every acknowledged message, and no half of a batch, after being killed at any time', async () => {
  const told: string[] = [];
  // The first ones hardly get to open the file.
  for (let run = 0; run < 8; run += 1) {
    told.push(...(await writeAndKill(`run${run}`, (run + Math.random()) * 25)));
  }

  testDatabases.folder = folder;
  const stored = await getAll<{ chat_id: string; count: number }>(
    'SELECT chat_id, COUNT(*) AS count FROM messages GROUP BY chat_id',
  );
  const found = stored.map(({ chat_id, count }) => `${chat_id} ${count}`);
  expect(told).not.toHaveLength(0);
  expect(told.filter((batch) => !found.includes(batch))).toEqual([]);
  expect(found.filter((batch) => !/ (1|200)$/.test(batch))).toEqual([]);
}, 60_000);
