import type { DatabaseConnection } from '@/platform/database';
import { getDatabase } from '@/store/db/connection';
import { MessageRepository } from '@/store/messages/MessageRepository';
import type { ComparedDurations } from '../measurements';

const CHAT_ID = 'chat-7';
const DRIVER_METHODS = ['execute', 'run', 'first', 'all'] as const;

type Work = () => Promise<unknown>;

/**
 * Runs `work` and records its calls to the database driver. Returns a function that repeats only
 * these calls.
 */
async function recordDriverCalls(driver: DatabaseConnection, work: Work): Promise<Work> {
  const original = { ...driver };
  const calls: Work[] = [];
  for (const method of DRIVER_METHODS) {
    const ask = original[method] as (...args: unknown[]) => Promise<never>;
    driver[method] = (...args: unknown[]) => {
      calls.push(() => ask(...args));
      return ask(...args);
    };
  }
  await work().finally(() => Object.assign(driver, original));
  return async () => {
    for (const call of calls) await call();
  };
}

interface ComparisonOptions {
  runs: number;
  /**
   * Number of repetitions in each run. Needed because the browser's clock is too coarse for a
   * single read.
   */
  times?: number;
  before?: Work;
}

async function compareWithDriver(
  work: Work,
  { runs, times = 1, before }: ComparisonOptions,
): Promise<ComparedDurations> {
  const database = await getDatabase();
  // A transaction passes the driver to its callback, so start an empty transaction to get the
  // driver.
  const driver = await database.transaction(async (connection) => connection);
  await before?.();
  const variants = { app: work, reference: await recordDriverCalls(driver, work) };
  const samples: ComparedDurations = { app: [], reference: [] };
  for (let run = 0; run < runs; run += 1) {
    // Alternate the order, so that the second measurement does not always profit from warm caches.
    const order = run % 2 ? (['app', 'reference'] as const) : (['reference', 'app'] as const);
    for (const variant of order) {
      await before?.();
      const start = performance.now();
      for (let i = 0; i < times; i += 1) await variants[variant]();
      samples[variant].push((performance.now() - start) / times);
    }
  }
  return samples;
}

/**
 * Compares the speed of the message store with that of the same SQL sent directly to the database
 * driver.
 */
export async function measureStore() {
  const messages = await MessageRepository.getAllMessages(CHAT_ID);
  const { id } = messages[messages.length >> 1]!;
  const received = Array.from({ length: 1000 }, (_, i) => ({
    ...messages[i % messages.length]!,
    id: crypto.randomUUID(),
  }));
  const often = { runs: 60, times: 10 };
  return {
    reads: {
      'newest page': await compareWithDriver(() => MessageRepository.getMessages(CHAT_ID), often),
      'page before a message': await compareWithDriver(
        () => MessageRepository.getMessages(CHAT_ID, { beforeId: id }),
        often,
      ),
      'window around a message': await compareWithDriver(
        () => MessageRepository.getMessageWindow(CHAT_ID, id),
        often,
      ),
      'search by a word': await compareWithDriver(
        () => MessageRepository.searchMessages(CHAT_ID, 'number 99'),
        often,
      ),
    },
    writes: {
      'storing 1,000 received messages': await compareWithDriver(
        () => MessageRepository.insertBatch('received', received),
        { runs: 20, before: () => MessageRepository.deleteAllByChatId('received') },
      ),
    },
  };
}
