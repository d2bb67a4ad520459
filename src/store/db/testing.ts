import { getUserId } from '@/core/profile';
import { getDatabase, markDatabaseInitialized } from './connection';
import { storeDatabaseOwnerId } from './databaseOwner';
import { migrateSchema } from './migrateSchema';
import { recreateDatabase } from './recreateDatabase';

export const recreateDatabaseWithoutBackup = (): Promise<boolean> =>
  recreateDatabase(async () => ({ kind: 'done' }));

export async function createTestDatabase(): Promise<void> {
  await recreateDatabaseWithoutBackup();
  await migrateSchema(await getDatabase());
  markDatabaseInitialized();
}

export async function storeSignedInUserAsDatabaseOwner(): Promise<void> {
  const userId = getUserId();
  if (userId) await storeDatabaseOwnerId(userId);
}
