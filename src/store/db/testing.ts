import { getDatabase, markDatabaseInitialized, remakeDatabase } from './connection';
import { migrateSchema } from './migrateSchema';

/** Gives a test an empty message database that is in service. */
export async function startFreshDatabase(): Promise<void> {
  await remakeDatabase();
  await migrateSchema(await getDatabase());
  markDatabaseInitialized();
}
