import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { openDatabase } from './openDatabase';

test('refuses the database of a newer backend without changing it, and reports a corrupt one', () => {
  const folder = mkdtempSync(join(tmpdir(), 'ombrin-backend-'));
  const file = join(folder, 'backend.db');
  try {
    openDatabase(file).close();
    openDatabase(file).close();

    const newer = new Database(file);
    newer.pragma('user_version = 999');
    newer.close();
    expect(() => openDatabase(file)).toThrow(/backend\.db was written by a newer version/);
    const after = new Database(file);
    expect(after.pragma('user_version', { simple: true })).toBe(999);
    after.close();

    const damaged = join(folder, 'damaged.db');
    writeFileSync(damaged, 'Who has written this? '.repeat(100));
    expect(() => openDatabase(damaged)).toThrow(/damaged\.db is damaged/);
  } finally {
    rmSync(folder, { recursive: true });
  }
});
