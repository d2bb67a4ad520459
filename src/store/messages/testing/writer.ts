import { writeSync } from 'node:fs';
import { testDatabases } from '@/platform/database/testing';
import { getDatabase, markDatabaseInitialized } from '../../db/connection';
import { migrateSchema } from '../../db/migrateSchema';
import { MessageRepository } from '../MessageRepository';

/** Stores batch after batch and tells each one that is stored, until the process is killed. */
async function writeOn(folder: string, run: string): Promise<void> {
  testDatabases.folder = folder;
  writeSync(1, 'begun\n');
  await migrateSchema(await getDatabase());
  markDatabaseInitialized();
  for (let batch = 0; ; batch += 1) {
    // One message takes one statement, and 200 take a transaction of several.
    const size = batch % 3 ? 200 : 1;
    const messages = Array.from({ length: size }, (_, i) => ({
      id: `${run}-${batch}-${i}`,
      role: 'user' as const,
      content: 'Words that the user wrote. '.repeat(5),
      createdAt: batch,
    }));
    // eslint-disable-next-line no-restricted-syntax -- what the database has taken is to be seen
    await MessageRepository.insertBatch(`${run}-${batch}`, messages);
    writeSync(1, `${run}-${batch} ${size}\n`);
  }
}

void writeOn(process.argv[2]!, process.argv[3]!);
