import { getDatabase, markDatabaseInitialized, resetDatabase_INTERNAL } from './connection';
import { migrateSchema } from './migrateSchema';

/** Gives a test an empty message database that is in service. */
export async function startFreshDatabase(): Promise<void> {
  await resetDatabase_INTERNAL();
  await migrateSchema(await getDatabase());
  markDatabaseInitialized();
}
