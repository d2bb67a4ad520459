import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import BetterSqlite from 'better-sqlite3';
import { restartIntoUpdate } from '@/core/updates';
import { testDatabases } from '@/platform/database/testing';
import type { UpdateClient } from '@/platform/updates';
import { closeDatabase, getDatabase, getFirst, withTransaction } from './connection';
import { startFreshDatabase } from './testing';

const clientThat = (reload: () => Promise<void>) => ({ reload }) as UpdateClient;

let folder: string;
beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'ombrin-'));
  testDatabases.folder = folder;
  await startFreshDatabase();
});
afterEach(async () => {
  await closeDatabase();
  rmSync(folder, { recursive: true });
});

/** What the next start does first, over a connection of its own. */
function writeAsNextStart(): void {
  const next = new BetterSqlite(join(folder, 'tascal_drizzle.db'), { timeout: 0 });
  next.exec('CREATE TABLE next_start (a)');
  next.close();
}

it('leaves no lock to the next start, and goes on where the app cannot start again', async () => {
  const saving = withTransaction(async (connection) => {
    await connection.execute('CREATE TABLE saved (a)');
    await new Promise((resolve) => setTimeout(resolve, 50));
  });
  const restart = restartIntoUpdate(
    clientThat(async () => {
      writeAsNextStart();
      // Whatever still runs would lock it again.
      await expect(getFirst('SELECT 1')).rejects.toThrow('The app starts again');
      throw new Error('No update');
    }),
  );
  await expect(restart).rejects.toThrow('No update');
  await saving;
  expect(await getFirst('SELECT COUNT(*) AS count FROM saved')).toEqual({ count: 0 });
});

it('does not wait for ever for a database that never closes', async () => {
  let end = () => {};
  void withTransaction(() => new Promise<void>((resolve) => (end = resolve)));
  await getDatabase();
  jest.useFakeTimers();
  const reload = jest.fn(async () => undefined);
  const restart = restartIntoUpdate(clientThat(reload));
  await jest.advanceTimersByTimeAsync(3000);
  await restart;
  jest.useRealTimers();
  expect(reload).toHaveBeenCalled();
  end();
});
