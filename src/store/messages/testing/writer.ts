import { writeSync } from 'node:fs';
import { testDatabaseSettings } from '@/platform/database/testing';
import { getDatabase, markDatabaseInitialized } from '../../db/connection';
import { migrateSchema } from '../../db/migrateSchema';
import { MessageRepository } from '../MessageRepository';

/**
 * Stores messages until the test kills this process, to check that a crash loses no message.
 * Reports each stored batch on stdout.
 */
async function writeMessageBatches(folder: string, runId: string): Promise<void> {
  testDatabaseSettings.folder = folder;
  writeSync(1, 'begun\n');
  await migrateSchema(await getDatabase());
  markDatabaseInitialized();
  for (let batch = 0; ; batch += 1) {
    // Test both ways of storing messages: a single message needs one statement, and 200 messages
    // need a transaction with several statements.
    const size = batch % 3 ? 200 : 1;
    const messages = Array.from({ length: size }, (_, i) => ({
      id: `${runId}-${batch}-${i}`,
      role: 'user' as const,
      content: 'Words that the user wrote. '.repeat(5),
      createdAt: batch,
    }));
    // eslint-disable-next-line no-restricted-syntax -- this tests the database without the queue
    await MessageRepository.insertBatch(`${runId}-${batch}`, messages);
    writeSync(1, `${runId}-${batch} ${size}\n`);
  }
}

void writeMessageBatches(process.argv[2]!, process.argv[3]!);
