import { getDatabase, markDatabaseInitialized } from './connection';
import { migrateSchema } from './migrateSchema';
import { recreateDatabase } from './recreateDatabase';

export async function createTestDatabase(): Promise<void> {
  await recreateDatabase();
  await migrateSchema(await getDatabase());
  markDatabaseInitialized();
}
