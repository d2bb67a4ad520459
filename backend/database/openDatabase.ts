import Database from 'better-sqlite3';
import { migrations } from './migrations';

/**
 * Thrown if a newer backend has already used the database. An older backend would lower the version
 * number, and the newer backend would then repeat its migrations.
 */
class NewerDatabaseError extends Error {
  override readonly name = 'NewerDatabaseError';

  constructor(file: string) {
    super(`${file} was written by a newer version of the backend. Update the backend.`);
  }
}

const DAMAGED_FILE_EXPLANATION = 'is damaged. Move it away to begin with a new one.';

/** Error messages for the user, by the beginning of the error code. */
const errorExplanations = {
  SQLITE_NOTADB: DAMAGED_FILE_EXPLANATION,
  SQLITE_CORRUPT: DAMAGED_FILE_EXPLANATION,
  SQLITE_BUSY: 'is in use by another program.',
};

/** Opens the database. If the file is corrupt or in use, throws an error that says so. */
export function openDatabase(file: string): Database.Database {
  try {
    return openAndMigrateDatabase(file);
  } catch (error) {
    const code = String((error as { code?: unknown }).code);
    const [, explanation] =
      Object.entries(errorExplanations).find(([name]) => code.startsWith(name)) ?? [];
    throw explanation ? new Error(`${file} ${explanation}`, { cause: error }) : error;
  }
}

function openAndMigrateDatabase(file: string): Database.Database {
  const db = new Database(file);
  const version = db.pragma('user_version', { simple: true }) as number;
  if (version > migrations.length) {
    db.close();
    throw new NewerDatabaseError(file);
  }
  db.pragma('journal_mode = WAL');
  db.pragma('synchronous = NORMAL');
  db.pragma('foreign_keys = ON');
  db.transaction(() => {
    migrations.slice(version).forEach((sql) => db.exec(sql));
    db.pragma(`user_version = ${migrations.length}`);
  })();
  return db;
}
