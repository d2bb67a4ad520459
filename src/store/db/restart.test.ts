import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import BetterSqlite from 'better-sqlite3';
import { restartWithUpdate } from '@/core/updates';
import { testDatabaseSettings } from '@/platform/database/testing';
import type { AppUpdater } from '@/platform/updates';
import { closeDatabase, getDatabase } from './connection';
import { getFirst, withTransaction } from './runSql';
import { createTestDatabase } from './testing';

const clientThat = (reload: () => Promise<void>) => ({ reload }) as AppUpdater;

let folder: string;
beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'ombrin-'));
  testDatabaseSettings.folder = folder;
  await createTestDatabase();
});
afterEach(async () => {
  await closeDatabase();
  rmSync(folder, { recursive: true });
});

/** Writes to the file as the restarted app does, through another connection. */
function writeLikeRestartedApp(): void {
  const database = new BetterSqlite(join(folder, 'tascal_drizzle.db'), { timeout: 0 });
  database.exec('CREATE TABLE next_start (a)');
  database.close();
}

it('closes the database before a restart, and opens it again if the restart fails', async () => {
  const saving = withTransaction(async (connection) => {
    await connection.execute('CREATE TABLE saved (a)');
    await new Promise((resolve) => setTimeout(resolve, 50));
  });
  const restart = restartWithUpdate(
    clientThat(async () => {
      writeLikeRestartedApp();
      // The old app instance must not open the database again, because that would lock the file for
      // the restarted app.
      await expect(getFirst('SELECT 1')).rejects.toThrow('The app is restarting');
      throw new Error('No update');
    }),
  );
  await expect(restart).rejects.toThrow('No update');
  await saving;
  expect(await getFirst('SELECT COUNT(*) AS count FROM saved')).toEqual({ count: 0 });
});

it('restarts after a timeout if the database does not close', async () => {
  let end = () => {};
  void withTransaction(() => new Promise<void>((resolve) => (end = resolve)));
  await getDatabase();
  jest.useFakeTimers();
  const reload = jest.fn(async () => undefined);
  const restart = restartWithUpdate(clientThat(reload));
  await jest.advanceTimersByTimeAsync(3000);
  await restart;
  jest.useRealTimers();
  expect(reload).toHaveBeenCalled();
  end();
});
