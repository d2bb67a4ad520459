import type { Database } from '@/platform/database';
import { MIGRATIONS } from './migrations';

/** A newer version of the app has changed the file in ways that this one does not know. */
export class NewerSchemaError extends Error {
  override readonly name = 'NewerSchemaError';

  constructor() {
    super('The message database was written by a newer version of the app. Update the app.');
  }
}

/** Gives the file the changes that it has not received yet, all of them or none. */
export const migrateSchema = (database: Database): Promise<void> =>
  database.transaction(async (connection) => {
    // The record has the form in which the first versions wrote it.
    await connection.execute(`CREATE TABLE IF NOT EXISTS __drizzle_migrations
      (id SERIAL PRIMARY KEY, hash text NOT NULL, created_at numeric)`);
    const record = await connection.first<{ last: number | null }>(
      'SELECT MAX(created_at) AS last FROM __drizzle_migrations',
    );
    const last = Number(record?.last ?? 0);
    if (MIGRATIONS.every(({ when }) => when < last)) throw new NewerSchemaError();

    for (const { when, statements } of MIGRATIONS) {
      if (when <= last) continue;
      for (const statement of statements) await connection.execute(statement);
      await connection.run(`INSERT INTO __drizzle_migrations (hash, created_at) VALUES ('', ?)`, [
        when,
      ]);
    }
  });
