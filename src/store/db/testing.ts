import { getDatabase, markDatabaseInitialized } from './connection';
import { migrateSchema } from './migrateSchema';
import { recreateDatabase } from './recreateDatabase';

export const recreateDatabaseWithoutBackup = (): Promise<boolean> =>
  recreateDatabase(async () => ({ kind: 'done' }));

export async function createTestDatabase(): Promise<void> {
  await recreateDatabaseWithoutBackup();
  await migrateSchema(await getDatabase());
  markDatabaseInitialized();
}
