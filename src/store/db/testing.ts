import { getDatabase, markDatabaseInitialized } from './connection';
import { migrateSchema } from './migrateSchema';
import { recreateDatabase } from './recreateDatabase';

/** Creates an empty message database for a test, ready for use. */
export async function createTestDatabase(): Promise<void> {
  await recreateDatabase();
  await migrateSchema(await getDatabase());
  markDatabaseInitialized();
}
