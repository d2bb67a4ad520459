import type { TransactionalDatabase } from '@/platform/database';
import { MIGRATIONS } from './migrations';

/** Thrown when a newer version of the app has changed the schema. */
export class NewerSchemaError extends Error {
  override readonly name = 'NewerSchemaError';

  constructor() {
    super('The message database was written by a newer version of the app. Update the app.');
  }
}

/**
 * Applies the missing migrations in one transaction, so that either all or none of them take
 * effect.
 */
export const migrateSchema = (database: TransactionalDatabase): Promise<void> =>
  database.transaction(async (connection) => {
    // Early app versions created this table with a migration library. Keep its name and columns, so
    // that their databases can still be updated.
    await connection.execute(`CREATE TABLE IF NOT EXISTS __drizzle_migrations
      (id SERIAL PRIMARY KEY, hash text NOT NULL, created_at numeric)`);
    const row = await connection.first<{ last: number | null }>(
      'SELECT MAX(created_at) AS last FROM __drizzle_migrations',
    );
    const lastApplied = Number(row?.last ?? 0);
    if (MIGRATIONS.every(({ when }) => when < lastApplied)) throw new NewerSchemaError();

    for (const { when, statements } of MIGRATIONS) {
      if (when <= lastApplied) continue;
      for (const statement of statements) await connection.execute(statement);
      await connection.run(`INSERT INTO __drizzle_migrations (hash, created_at) VALUES ('', ?)`, [
        when,
      ]);
    }
  });
